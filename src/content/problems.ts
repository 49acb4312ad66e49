/** A question with the answers that are ready for it, a JSON list of texts. */
export interface Problem {
  id: number;
  title: string;
  content: string;
}

/** The answers; none where they cannot be read. */
export function answersOf(content: string): string[] {
  try {
    const answers: unknown = JSON.parse(content);
    return Array.isArray(answers) ? answers.filter((answer) => typeof answer === 'string') : [];
  } catch {
    return [];
  }
}

/** What somebody has written into a row of fields, without those that he left empty. */
export const written = (texts: string[]) => texts.map((text) => text.trim()).filter(Boolean);
