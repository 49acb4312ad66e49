/**
 * Texts that try to break out of the page, to prove that it shows them as text. What a page compares, sends back
 * or opens (ids, codes, dates, addresses) stays as it is: in this mall exactly the texts for people hold Chinese.
 */
const attack = `"'><img src=x onerror="window.broken=1"><script>window.broken=1</script>`;

const markupAttack =
  '<script>window.broken=1</script><img src="x" onerror="window.broken=1"><svg onload="window.broken=1"></svg>' +
  '<iframe srcdoc="<script>parent.broken=1</script>"></iframe><a href="javascript:window.broken=1">打开</a>';

/** Words by which the pages tell records and refusals apart. */
const words = [
  '无属性库存',
  '微信支付',
  '支付宝支付',
  '余额支付',
  '好友代付',
  '线下支付',
  '验证错误!,请返回登录!',
  '您操作过快，请稍后在试!',
  '谢谢参与',
];

export function makeHostile(value: unknown, name = ''): unknown {
  if (typeof value === 'string') return hostileText(value, name);
  if (Array.isArray(value)) return value.map((entry) => makeHostile(entry, name));
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, makeHostile(entry, key)]));
}

function hostileText(text: string, name: string): string {
  if (!/\p{Script=Han}/u.test(text) || words.includes(text)) return text;
  const record = /^[[{]/.test(text) && parsed(text);
  if (record) return JSON.stringify(makeHostile(record, name));
  if (/<\w+[^>]*>/.test(text)) return text + markupAttack;
  // "name:value,name:value", whose parts have to be the same as where they stand alone.
  if (name.includes('attribute'))
    return text.replace(/[^:,]*\p{Script=Han}[^:,]*/gu, (part) => part + attack);
  return text + attack;
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** What a page sends back is again what the mall knows. */
export function withoutAttack(fields: Record<string, string>): Record<string, string> {
  const asJson = JSON.stringify(attack).slice(1, -1);
  const clean = (text: string) => text.replaceAll(attack, '').replaceAll(asJson, '');
  return Object.fromEntries(Object.entries(fields).map(([name, text]) => [name, clean(text)]));
}
