export { showPackets, showReward } from '../ui/balances/red-packet-cards';
