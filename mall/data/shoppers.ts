/** People who buy here, and show in reviews and lists without having an account in this mall. */
const rows = [
  ['苏芒种', 'cat-face'],
  ['顾白露', 'dog-face'],
  ['何小雪', 'panda'],
  ['许立夏', 'rabbit'],
  ['程霜降', 'fox'],
  ['罗清明', 'penguin'],
  ['方大暑', 'koala'],
  ['叶秋分', 'hamster'],
  ['唐雨水', 'frog'],
  ['江冬至', 'tiger-face'],
  ['爱种花的阿芸', 'tulip'],
  ['一只快乐的小熊', 'bear'],
] as const;

export const shoppers = (files: string) =>
  rows.map(([name, icon], place) => ({ id: 901 + place, name, head: `${files}/avatars/${icon}.svg` }));
