export { open } from '../ui/forms/bind-phone';
