/*
 * Opens the shop application with the form for an individual.
 */
import { openApplication } from './shop-application/application-form';
import { individual } from './shop-application/form';

openApplication(individual);
