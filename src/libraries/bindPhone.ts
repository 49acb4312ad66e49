export { open } from '../ui/bind-phone';
