/** A distance as it is drawn: the whole number, what stands behind it, and the unit. None where it is unknown. */
export function distanceParts(metres: number | undefined | null, decimals: number) {
  if (!Number(metres)) return undefined;
  const isFar = Number(metres) > 1000;
  const [whole = '', rest] = (Number(metres) / (isFar ? 1000 : 1)).toFixed(decimals).split('.');
  return { whole, rest: rest ? `.${rest}` : '', unit: isFar ? '千米' : '米' };
}

/** How long a drive takes: "40 分钟", "2 小时 5 分钟". */
export function driveText(seconds: number): string {
  const all = Math.max(1, Math.round(seconds / 60));
  const [hours, minutes] = [Math.floor(all / 60), all % 60];
  return [hours && `${hours} 小时`, minutes && `${minutes} 分钟`].filter(Boolean).join(' ');
}
