/**
 * A record with every field that `blank` names. The mall may send numbers as texts, and null for what is empty: such a
 * field is as in `blank`. The entry of a list there says what its entries look like. An amount that somebody pays or
 * has is `NaN` there, which `inYuan` writes as "--": it is unknown, and not 0.
 */
export const whole = <T extends object>(blank: Partial<T>, sent: T): T => wholeValue(blank, sent) as T;

function wholeValue(blank: unknown, sent: unknown): unknown {
  if (Array.isArray(blank))
    return Array.isArray(sent) ? sent.map((entry) => wholeValue(blank[0], entry)) : [];
  if (sent === null || sent === undefined) return blank;
  if (typeof blank === 'number') return sent === '' || Number.isNaN(Number(sent)) ? blank : Number(sent);
  if (typeof blank === 'string') return String(sent);
  const record = sent as Record<string, unknown>;
  const fields = Object.entries(blank as object).map(([name, kind]) => [
    name,
    wholeValue(kind, record[name]),
  ]);
  return { ...record, ...Object.fromEntries(fields) };
}
