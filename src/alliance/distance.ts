/** A distance as it is drawn: the whole number, what stands behind it, and the unit. None where it is unknown. */
export function distanceParts(metres: number | undefined | null, decimals: number) {
  if (!Number(metres)) return undefined;
  const isFar = Number(metres) > 1000;
  const [whole = '', rest] = (Number(metres) / (isFar ? 1000 : 1)).toFixed(decimals).split('.');
  return { whole, rest: rest ? `.${rest}` : '', unit: isFar ? '千米' : '米' };
}
