/**
 * Lets only a few of many questions out at the same time: the mall refuses whoever asks too much at once.
 *
 *     const inTurn = fewAtATime();
 *     const amounts = months.map((month) => needed(() => inTurn(() => findAmount(month))));
 */
export function fewAtATime(most = 4) {
  const waiting: (() => void)[] = [];
  let free = most;
  return async <T>(work: () => Promise<T>): Promise<T> => {
    if (free) free -= 1;
    else await new Promise<void>((begin) => waiting.push(begin));
    try {
      return await work();
    } finally {
      // Whoever comes next takes this place.
      const next = waiting.shift();
      if (next) next();
      else free += 1;
    }
  };
}
