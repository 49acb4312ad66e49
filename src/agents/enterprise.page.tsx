/*
 * Opens the shop application with the form for an enterprise.
 */
import { openApplication } from './shop-application/application-form';
import { enterprise } from './shop-application/form';

openApplication(enterprise);
