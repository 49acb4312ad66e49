import { ask, askList, whole } from 'shell';

/** A round of the quiz: nine problems, and a ranking of those who play. */
export interface Game {
  id: number;
  title: string;
}

export interface Player {
  user_account: string;
  user_name: string;
  user_head: string;
  /** The problems that he has solved, and when he solved the last of them, in ms. */
  count: number;
  latest_time: number;
  /** His place, counted from 0. */
  ranking: number;
}

const blank: Partial<Player> = {
  user_account: '',
  user_name: '',
  user_head: '',
  count: 0,
  latest_time: 0,
  ranking: 0,
};

/** The game that runs now, or nothing between two games. */
export async function getThisGameAnswer(): Promise<Game | null> {
  const game = await ask<Game | null>('gameAnswer/getThisGameAnswer');
  return game?.id ? game : null;
}

export async function getRankingList(game_answer_id: number): Promise<Player[]> {
  const players = await askList<Player>('phone/gameAnswerUser/getRankingList', { game_answer_id });
  return players.map((player) => whole(blank, player));
}
