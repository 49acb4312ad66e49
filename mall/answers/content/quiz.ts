/*
 * Runs a quiz whose problems open one after another, each played against a time limit or a number
 * of attempts. Most requests about a problem pass through ownProblem, which finds the member's
 * play in the current game, checks that the problem is open to him and fetches or starts his try.
 * That try is a shared object: choosing a limit and answering wrongly change it in place, and a
 * reset deletes it so that the next request starts another. Hints and resets are paid for in
 * compass.
 */
import { type Answers, type Question, refuse } from '../../answer';
import { moveBalance } from '../../data/ledger';
import { type Play, type Problem, playOf, quizOf, rankingOf, type Try } from '../../data/quiz';
import { numberedPage } from '../../lists';
import { once } from '../../once';

/** By these words the client knows that an answer was wrong. */
const wrong = '不好意思打错了!';

const gameOf = ({ mall }: Question) => quizOf(mall).current ?? refuse('答题活动已结束');

/** The problem that the member is at, or has solved: those behind it open one after another. */
function openProblem(question: Question, { solved }: Play, isWanted: (problem: Problem) => boolean): Problem {
  const { problems } = quizOf(question.mall);
  const problem = problems.find(isWanted) ?? refuse('题目不存在');
  // The first unsolved problem in list order. With 1 and 2 solved, 3 is ready, 4 is refused, and 1
  // and 2 can still be opened.
  const ready = problems.find(({ id }) => !solved.has(id));
  if (!solved.has(problem.id) && problem !== ready) refuse('请先完成前面的关卡');
  return problem;
}

/**
 * Not a mere lookup: through tryOf it creates the try on first use, so even asking for a problem's
 * details starts a fixed time limit.
 */
function ownProblem(question: Question) {
  const member = question.member();
  const play = playOf(gameOf(question), member);
  const problem = openProblem(question, play, ({ id }) => String(id) === question.params.problemId);
  return { member, play, problem, own: tryOf(play, problem) };
}

/** A fixed limit begins when the problem is first opened, one that the player chooses with his choice. */
function tryOf({ tries }: Play, problem: Problem): Try {
  const { id, restrictionType, frequency } = problem;
  // The value 1,2 leaves the choice to the player, so the limit stays undefined until he saves
  // one.
  const limit = restrictionType === '1,2' ? undefined : (Number(restrictionType) as 1 | 2);
  const own = tries.get(id) ?? { limit, since: Date.now(), left: frequency };
  // The try must be in the map, since callers change the returned object and expect to meet it
  // again on the next request.
  tries.set(id, own);
  return own;
}

/**
 * Limit 1 is time and limit 2 is attempts; while neither is chosen a try is never over. With since
 * at 1000 and answerTime at 60000, time is up from 61000 on, that moment included.
 */
const isOver = ({ limit, since, left }: Try, { answerTime }: Problem) =>
  limit === 1 ? Date.now() >= since + answerTime : limit === 2 && left <= 0;

export const answers: Answers = {
  'gameAnswer/getThisGameAnswer'({ mall }) {
    const { current } = quizOf(mall);
    return current && { id: current.id, title: current.title };
  },

  'gameAnswer/iPage'({ mall, params }) {
    const { current, past } = quizOf(mall);
    const games = [...(current ? [current] : []), ...past].map(({ id, title }) => ({ id, title }));
    return { records: numberedPage(games, params) };
  },

  'phone/gameAnswerProblem/getProblemList'(question) {
    const { solved } = playOf(gameOf(question), question.member());
    const { files } = question.mall;
    return quizOf(question.mall).problems.map(({ id, icon, consumeCompass }) => ({
      id,
      successful: Number(solved.has(id)),
      firstImage: `${files}/cells/${icon}.svg`,
      endImage: `${files}/cells/${icon}.svg`,
      consumeCompass,
    }));
  },

  'phone/gameAnswerProblem/getProblemDetail'(question) {
    const { problem, own } = ownProblem(question);
    return {
      type: problem.choices.length ? 2 : 1,
      problem: problem.problem,
      answerAnswers: problem.choices.map((answer) => ({ answer })),
      restrictionType: problem.restrictionType,
      answerSee: { restrictionType: own.limit ?? '', surplusFrequency: own.left },
      seeTime: own.since,
      answerTime: problem.answerTime,
      frequency: problem.frequency,
      answerReminds: problem.hints.map(({ id, consumeCompass }) => ({ id, consumeCompass })),
    };
  },

  'phone/gameAnswerProblem/save'(question) {
    const { own } = ownProblem(question);
    const kind = Number(question.params.restrictionType);
    // A limit is chosen once for each try, and a problem with a fixed limit arrives here with one
    // already set.
    if (own.limit) refuse('已设置限制类型');
    if (kind !== 1 && kind !== 2) refuse('参数错误');
    // The clock starts again here, so the time spent choosing does not count against the player.
    Object.assign(own, { limit: kind, since: Date.now() });
  },

  'phone/gameAnswerProblem/resetProblem': (question) =>
    once(question, () => {
      const { member, play, problem, own } = ownProblem(question);
      if (play.solved.has(problem.id) || !isOver(own, problem)) refuse('还可以继续答题');
      moveBalance(member, 'compass', -problem.consumeCompass, 2);
      // With the try gone, tryOf makes a new one with all attempts, a new start and, where the
      // player chooses, no limit yet.
      play.tries.delete(problem.id);
    }),

  /** A wrong answer that arrives twice takes one attempt: it is refused only after its form has been noted. */
  async 'phone/gameAnswerUser/insertUserAnswer'(question) {
    const judge = () => {
      const { play, problem, own } = ownProblem(question);
      if (play.solved.has(problem.id)) refuse('您已闯过这一关');
      // Must come before isOver, which reports a try without a limit as still running.
      if (!own.limit) refuse('请选择限制类型');
      if (isOver(own, problem)) refuse(own.limit === 1 ? '您已超时' : '您已无答题次数');
      // Only the spaces around the player's answer are forgiven. A missing answer counts as a
      // wrong one and lowers the attempts left.
      const isSolved = question.params.answer?.trim() === problem.answer;
      if (isSolved) play.solved.set(problem.id, Date.now());
      else own.left -= 1;
      return isSolved;
    };
    const isRight = await once(question, judge, 'attempt');
    if (!isRight) refuse(wrong);
  },

  'phone/gameAnswerUser/getRankingList'({ mall, params, member }) {
    member();
    const { current, past } = quizOf(mall);
    // There may be no current game, which leaves an undefined entry in the list; hence the
    // optional access.
    const game = [current, ...past].find((one) => String(one?.id) === params.game_answer_id);
    return rankingOf(mall, game ?? refuse('活动不存在'));
  },

  'phone/gameAnswerUserremind/getCanSeeRemind'(question) {
    const { play, problem } = ownProblem(question);
    return problem.hints.filter(({ id }) => play.hints.has(id)).map(({ remind }) => ({ remind }));
  },

  'phone/gameAnswerUserremind/obtainRemind': (question) =>
    once(question, () => {
      const member = question.member();
      const play = playOf(gameOf(question), member);
      const isWanted = ({ id }: { id: number }) => String(id) === question.params.remindId;
      const { hints } = openProblem(question, play, (problem) => problem.hints.some(isWanted));
      // The first hint not yet held. With the first of three held, only the second can be had;
      // asking for the first again is refused like asking for the third.
      const next = hints.find(({ id }) => !play.hints.has(id));
      if (!next || !isWanted(next)) refuse('提示要按顺序获取');
      // The payment comes first, so that the hint stays locked if moveBalance throws.
      moveBalance(member, 'compass', -next.consumeCompass, 1);
      play.hints.add(next.id);
      return { remind: next.remind };
    }),
};
