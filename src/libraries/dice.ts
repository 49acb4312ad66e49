export { DiceGame, DiceResult } from '../ui/dice/dice-game';
