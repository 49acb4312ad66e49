export { drawnCode } from '../ui/pictures/drawn-code';
