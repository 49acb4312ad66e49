export { showPackets, showReward } from '../ui/rebate-cards';
