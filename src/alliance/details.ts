import type { Detail } from './records';

/** The lines of an offer's details that stand under one title. */
export interface DetailGroup {
  title: string;
  lines: Detail[];
}

export interface DetailPart {
  /** 1 what the offer holds, 2 notes for its buyer. */
  mainType: number;
  groups: DetailGroup[];
}

/** The details as the page shows them. Titles that are plain numbers come first, all others as the mall sends them. */
export function detailParts(details: readonly Detail[]): DetailPart[] {
  const mainTypes = [...new Set(details.map(({ mainType }) => mainType))].sort((a, b) => a - b);
  return mainTypes.map((mainType) => {
    const own = details.filter((detail) => detail.mainType === mainType);
    const titles = [...new Set(own.map(({ typeTitle }) => typeTitle))];
    const numbers = titles.filter(isNumber).sort((a, b) => Number(a) - Number(b));
    const groups = [...numbers, ...titles.filter((title) => !isNumber(title))].map((title) => ({
      title,
      lines: own.filter(({ typeTitle }) => typeTitle === title),
    }));
    return { mainType, groups };
  });
}

const isNumber = (title: string) => /^(0|[1-9]\d*)$/.test(title);
