/** A number between 0 and `below` that is always the same for the same text: the shop looks alike every day. */
export function scatter(text: string, below: number): number {
  let sum = 7;
  for (const letter of text) sum = (sum * 33 + (letter.codePointAt(0) ?? 0)) % 1000003;
  return sum % below;
}

export function pick<T>(choices: readonly T[], text: string): T {
  return choices[scatter(text, choices.length)] as T;
}
