/** An agent without a store, by the area that is his. */
export type Row = [
  id: number,
  account: string,
  name: string,
  head: string,
  above: number,
  city?: [name: string, code: string],
  region?: [name: string, code: string],
];

const hangzhou: Row[5] = ['杭州市', '330100'];
const ningbo: Row[5] = ['宁波市', '330200'];

/** Those without a store, from the province down. The numbers up to 100 are the stores'. */
export const rows: Row[] = [
  [101, '13900010001', '顾春山', 'bear', 0],
  [102, '13900010002', '宋知秋', 'fox', 101, hangzhou],
  [103, '13900010003', '叶长风', 'koala', 101, ningbo],
  [104, '13900010004', '蒋小暑', 'rabbit', 102, hangzhou, ['西湖区', '330106']],
  [105, '13900010005', '潘立春', 'cat-face', 102, hangzhou, ['上城区', '330102']],
  [106, '13900010006', '杜若', 'panda', 102, hangzhou, ['滨江区', '330108']],
  [107, '13900010007', '丁秋实', 'penguin', 102, hangzhou, ['拱墅区', '330105']],
  [108, '13900010008', '夏至安', 'dog-face', 102, hangzhou, ['余杭区', '330110']],
  [109, '13900010009', '梁清明', 'bear', 103, ningbo, ['海曙区', '330203']],
];

/** Those who run a store, beside the two members who were here before: number, account, name, and picture. */
const keepers: [id: number, account: string, name: string, head: string][] = [
  [110, '13900010010', '陆小寒', 'rabbit'],
  [111, '13900010011', '姚谷雨', 'fox'],
  [112, '13900010012', '沈惊蛰', 'koala'],
];

/** Who buys at the stores: number, account, name, picture, and the account of the store's agent. */
export const customers: [id: number, account: string, name: string, head: string, referee: string][] = [
  [113, '13910020001', '俞晚晴', 'rabbit', '13600010004'],
  [114, '13910020002', '贺兰山', 'bear', '13600010004'],
  [115, '13910020003', '黎明远', 'penguin', '13600010005'],
  [116, '13910020004', '白晓棠', 'cat-face', '13600010005'],
  [117, '13910020005', '康宁', 'dog-face', '13900010010'],
  [118, '13910020006', '谭月半', 'panda', '13900010011'],
  [119, '13910020007', '葛云起', 'koala', '13900010012'],
];

const accountOf = (id: number) => rows.find(([one]) => one === id)?.[1] ?? '';

/** The members of the agents' trade: who sells and who buys. */
export const traders = [
  ...rows.map(([id, user_account, user_name, head, above]) => {
    return { id, user_account, user_name, head, star: 5, user_referee: accountOf(above) };
  }),
  ...keepers.map(([id, user_account, user_name, head], place) => {
    return { id, user_account, user_name, head, star: 5, user_referee: accountOf(106 + place) };
  }),
  ...customers.map(([id, user_account, user_name, head, user_referee]) => {
    return { id, user_account, user_name, head, star: 2, user_referee };
  }),
];
