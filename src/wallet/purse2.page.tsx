/*
 * Opens the wallet with the shared screens, four of which are replaced by views fed from the chain
 * module. The spread stands first so that the later entries win, and a replaced screen keeps just
 * what is spread into it again.
 */
import { askForStakes, ChainPledge, ChainPledges, ChainRedemption, chainMovements } from './purse/chain';
import { Records } from './purse/records';
import { openWallet, screens, TextButton } from './purse/wallet';

/** The wallet as the token chain itself tells it. */
openWallet({
  ...screens,
  record: {
    title: 'Token 记录',
    View: () => <Records of={chainMovements} />,
    action: <TextButton name="筛选" act={chainMovements.screenShow} />,
    ask: chainMovements.rows.reload,
  },
  pledgeDividend: { ...screens.pledgeDividend, View: ChainPledges, ask: askForStakes },
  pledge: { title: '质押', View: ChainPledge },
  redeem: { title: '赎回', View: ChainRedemption, ask: askForStakes },
});
