export { showPackets, showReward } from '../ui/balances/rebate-cards';
