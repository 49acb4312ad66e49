/**
 * What everybody has staked of a token, in units, as the block explorer of the token chain knows it.
 *
 * It answers GraphQL at one address. Someone whose chain has another explorer speaks its language here.
 */
export async function stakedByAll(service: string, tokenId: number): Promise<number> {
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  const query = `{stakeProcess {  one(where: {tokenId: ${tokenId}}) { totalStaking  totalParticipants   }}}`;
  try {
    const answer = await fetch(service, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ query }),
      credentials: 'omit',
      signal: waiting.signal,
    });
    const { data } = (await answer.json()) as Answer;
    return Number(data?.stakeProcess?.one?.totalStaking ?? 0);
  } finally {
    clearTimeout(timer);
  }
}

interface Answer {
  data?: { stakeProcess?: { one?: { totalStaking?: number | string } | null } };
}

const patience = 15_000;
