/** A question that newcomers often ask. The answer is markup. */
export interface HelpQuestion {
  id: number;
  title: string;
  content: string;
}

export interface HelpCategory {
  type_title: string;
  problemList: HelpQuestion[];
}

/** The questions that hold a text, in capitals or not, and their categories. */
export function findQuestions(categories: HelpCategory[], text: string): HelpCategory[] {
  const wanted = text.trim().toLowerCase();
  return categories
    .map((category) => ({
      ...category,
      problemList: category.problemList.filter(({ title }) => title.toLowerCase().includes(wanted)),
    }))
    .filter(({ problemList }) => problemList.length > 0);
}
