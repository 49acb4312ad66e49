/** What a member's balances were moved by, as every ledger names it, with the codes under which the mall keeps it. */
const titles: Record<string, number[]> = {
  预计零售奖: [1, 2, 3],
  预计市场零售奖: [4],
  实际零售奖: [5, 6, 7],
  实际市场零售奖: [8],
  预计渠道奖: [10],
  实际渠道奖: [15, 16],
  预计零售奖退款: [20, 21, 22],
  预计多代代直推退款: [23],
  实际零售奖退款: [25, 26, 27],
  实际市场零售奖退款: [28],
  预计渠道退款: [30],
  实际渠道退款: [35],
  同级奖: [40],
  预计消费赠送购物红包: [41],
  预计赠送上级红包: [42],
  预计消费赠送购物红包退款: [43],
  预计赠送上级红包退款: [44],
  股东分红: [50],
  赠送上级红包: [52],
  消费赠送购物红包退款: [53],
  赠送上级红包退款: [54],
  阅读奖励红包: [55],
  购物推荐红包: [56],
  购物推荐红包退款: [57],
  互转: [60],
  商家内消费红包: [65],
  商家内消费红包退款: [66],
  '提现（失败）': [77],
  '提现（成功）': [78],
  '提现（取消）': [79],
  '提现（申请中）': [80],
  余额支付: [81],
  预计感恩奖: [82],
  实际感恩奖: [84],
  预计感恩奖退款: [87],
  实际贡献奖: [88],
  预计贡献奖: [89],
  多次购买报单产品送红包: [93],
  升级赠送期权: [94],
  首次升级赠送期权退款: [96],
  首次升级赠送推荐人期权: [97],
  首次升级赠送推荐人期权退款: [98],
  推荐注册赠送红包: [99],
  用户退款: [100],
  中秋抽奖: [101],
  红包兑换: [102],
  'Lumvia一周年，感恩有你': [103],
  活动赠送红包: [104],
  供应商退款: [105],
  实际代理商订单收益: [106],
  实际代理商等级收益: [107],
  实际代理商等级收益退款: [108],
  实际自提运费返佣: [109],
  实际自提运费返佣退款: [110],
  商家联盟消费: [121],
  店铺分享人收益: [131],
  店铺分享人收益退款: [132],
  预计赠送上级红包转实际: [142],
  预计消费赠送购物红包退款转实际: [143],
  预计赠送上级红包退款转实际: [144],
  打赏主播消费红包: [145],
  取消买入挂单: [152],
  买入期权: [153],
  卖出期权: [154],
  云仓出货退款: [162],
  市场感恩奖: [171],
  市场感恩奖退款: [172],
  市场补贴奖: [173],
  市场补贴奖退款: [174],
  充值货款余额: [181],
  预计零售奖转实际: [201, 202, 203],
  预计市场零售奖转实际: [204],
  预计渠道转实际: [210],
  预计零售奖退款转实际: [220, 221, 222],
  预计市场零售奖退款转实际: [223],
  预计渠道退款转实际: [230],
  预计感恩奖转实际: [282],
  预计供应商收益转实际: [283],
  预计感恩奖退款转实际: [286],
  预计贡献奖转实际: [289],
  预计贡献奖退款转实际: [291],
  拒绝预计市场零售奖退款: [323],
};

/** Codes that mean something else in the red-packet ledger: there, and everywhere else. */
const twofold: Record<number, [inRedPackets: string, elsewhere: string]> = {
  51: ['消费赠送购物红包', '期权分红'],
  61: ['分享赠送购物红包', '余额转我的贡献度'],
  62: ['评论赠送购物红包', '我的贡献度转余额'],
  63: ['商家内消费返红包', '期权转我的贡献度'],
  64: ['商家内消费返红包退款', '我的贡献度转期权'],
  70: ['充值红包', '充值金额'],
  75: ['扣除红包', '扣除金额'],
  83: ['预计供应商收益', '供应商收益'],
  85: ['购物抵扣红包', '实际供应商收益'],
  86: ['取消订单返还红包', '预计感恩奖退款'],
  90: ['日分红(红包奖)', '实际贡献奖退款'],
  91: ['签到红包', '预计贡献奖退款'],
  141: ['预计赠送自己红包转实际', '充值直播币'],
  151: ['红包每月清零', '买入挂单'],
  161: ['加速释放消耗红包', '云仓收益'],
};

/** New members have been given a red packet since then; before, the first rise in level was. */
const renamedAt = new Date(2019, 9, 1).getTime();
const renamed: Record<number, [since: string, before: string]> = {
  92: ['注册赠送购物红包', '首次升级达人红包'],
  95: ['注册赠送购物红包退款', '首次升级赠送红包退款'],
};

const titleOf = new Map(
  Object.entries(titles).flatMap(([title, codes]) => codes.map((code) => [code, title] as const)),
);

/**
 * The title of a ledger record by its code. `wtype` is the ledger that shows it, "integral" that of the red packets;
 * `time` says when the record was made.
 */
export function recordTitleFun(type: number | string, wtype?: string, time?: number): string {
  const code = Number(type);
  const [inRedPackets, elsewhere] = twofold[code] ?? [];
  const [since, before] = renamed[code] ?? [];
  const title = wtype === 'integral' ? inRedPackets : elsewhere;
  return title ?? (Number(time) > renamedAt ? since : before) ?? titleOf.get(code) ?? '其他';
}

const poolTitles = ['', '实际入池金额', '预计入池金额', '实际退池金额', '预计退池金额', '分红'];

/** The title of a record of the bonus pool by its `pool_ratio_type`. */
export const poolRatioType = (val: number | string) => poolTitles[Number(val)] ?? '';
