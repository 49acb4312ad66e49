/** What a member has asked customer service about a product, and what it has answered. */
export interface Question {
  content: string;
  /** Markup; none until somebody has answered. */
  answer?: string | null;
  /** In ms. */
  create_time: number;
}

const pause = 30 * 60_000;

/**
 * The questions from the oldest on; the mall sends the newest first. Those that begin the conversation anew after a
 * while have their time above them.
 */
export function conversation(questions: readonly Question[]): (Question & { hasTime: boolean })[] {
  let shown = Number.NEGATIVE_INFINITY;
  return [...questions].reverse().map((question) => {
    const hasTime = question.create_time > shown + pause;
    if (hasTime) shown = question.create_time;
    return { ...question, hasTime };
  });
}
