/*
 * Plays the mall's quiz from start to ranking, then signs a squad and a member up for its
 * tournament. The tests steer the game from the mall's side: they read the solutions there, lose
 * replies, and replace or remove `quiz.current` while a page is open, then check that the page
 * follows. Since that game belongs to the one mall shared here, a test that takes it away keeps
 * the original to put back. `give` answers a single problem, and `titled` waits for the page that
 * should come next.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { playOf, quizOf } from '../mall/data/quiz';
import { frontFrame, openSharedShop, told, until } from './browser';

const shop = await openSharedShop();

const titled = (page: Page, title: string) => page.waitForSelector(`.title-bar h1:text-is("${title}")`);
/**
 * Asked anew at each call, so that the answers come from the quiz as it is at that moment.
 */
const problems = () => quizOf(shop.mall.mall).problems;
const solutionOf = (place: number) => problems()[place]?.answer ?? '';

/** Gives an answer to the problem on the screen, typed or chosen. */
async function give(page: Page, answer: string): Promise<void> {
  const field = page.locator('.quiz-problem textarea');
  // `count` does not wait. Before the problem is drawn it would find no field, and a typed answer
  // would be looked for among the choices.
  await page.waitForSelector('.quiz-acts');
  if (await field.count()) await field.fill(answer);
  else await page.click(`.quiz-choices button:text-is("${answer}")`);
  await page.click('text=提交');
}

test('nine problems, with attempts, hints, a fresh try, a choice of limit, a reload and lost answers', async () => {
  const member = shop.member();
  // A known start for the sums below: the fresh try takes 2 and leaves 8, the hint takes 1 and
  // leaves 7. Paying twice after a lost reply would show here.
  member.compass = 10;
  const page = await shop.visit('browser', 'answer.html', 'member');
  await titled(page, '九宫格答题');
  await page.click('text=开始答题');
  await titled(page, '第一关答题');

  // A wrong answer whose reply gets lost costs one attempt, and the page learns of it.
  shop.mall.next('phone/gameAnswerUser/insertUserAnswer', { lose: true });
  await give(page, '撒一点糖');
  await page.click('text=返回答题');
  // Of three attempts the lost one has used the first. The two rounds below submit again without a
  // new answer and use up the rest, so the last dialog offers a fresh try.
  assert.equal(await page.innerText('.counter b'), '2');
  for (const next of ['返回答题', '重新答题']) {
    await page.click('text=提交');
    await page.click(`text=${next}`);
  }
  // So does the fresh try, which is paid once.
  shop.mall.next('phone/gameAnswerProblem/resetProblem', { lose: true });
  await page.click('#dialog button:text-is("确定")');
  await page.waitForSelector('.counter b:text-is("3")');
  assert.equal(member.compass, 8);

  await page.click('.quiz-acts >> text=提示');
  await page.waitForSelector('text=没有可查看的提示');
  shop.mall.next('phone/gameAnswerUserremind/obtainRemind', { lose: true });
  await page.click('button:text-is("获取提示")');
  await page.click('#dialog button:text-is("确定")');
  await page.waitForSelector('text=厨房里一定有它');
  await page.waitForSelector('text=没有可获取的提示了');
  assert.equal(member.compass, 7);
  await page.click('#tips >> text=返回');

  await page.reload();
  await titled(page, '第一关答题');
  shop.mall.next('phone/gameAnswerUser/insertUserAnswer', { lose: true });
  // The right answer counts although its reply is lost, so the way to the next problem has to open
  // all the same.
  await give(page, solutionOf(0));
  await page.click('text=进入下一关');
  await titled(page, '第二关答题');
  // The pattern takes both 00:05:00 and 00:04:59, as the clock may have started before it is read.
  await page.waitForSelector('.counter:has-text("答题倒计时") b:text-matches("00:0[45]:")');

  await page.click('[aria-label=返回]');
  await page.click('#dialog button:text-is("确定")');
  await titled(page, '九宫格答题');
  await page.waitForSelector('.cell');
  assert.equal(await page.locator('.cell.success').count(), 1);
  await page.reload();
  await titled(page, '九宫格答题');
  // Leaving and reloading cost nothing that was solved: the game goes on with the second problem.
  await page.click('text=开始答题');
  await give(page, solutionOf(1));
  await page.click('text=进入下一关');

  // Confirming without a choice has to be refused and leave the dialog open for the choice that
  // follows.
  await page.click('#restrict >> text=确认');
  await told(page, '请选择限制类型');
  await page.click('text=次数 (3次)');
  await page.click('#restrict >> text=确认');
  await told(page, '设置成功');
  assert.equal(await page.innerText('.counter b'), '3');

  // Places 0 and 1 are solved, and the limit of place 2 has just been chosen. Later problems of
  // type `1,2` ask for a choice again and now get the time limit, so both kinds are played. Place
  // 8 is the last and ends the game.
  for (const place of problems().keys()) {
    if (place < 2) continue;
    if (place > 2 && problems()[place]?.restrictionType === '1,2') {
      await page.click('text=时间 (300秒)');
      await page.click('#restrict >> text=确认');
      await told(page, '设置成功');
      await page.waitForSelector('.counter b:text-matches("00:0[45]:")');
    }
    await give(page, solutionOf(place));
    await page.click(place < 8 ? 'text=进入下一关' : 'text=完成闯关！');
  }
  await titled(page, '往期结果');
  await page.waitForSelector('.quiz-games li');
  assert.equal(await page.locator('.quiz-games li').count(), 10);
  await page.click('text=大寒闯关');
  await titled(page, '排行榜');
  await page.waitForSelector('.quiz-ranking li:has-text("林小满") >> text=闯关 9');
  await page.click('[aria-label=返回]');
  await titled(page, '往期结果');
  // The game is still the current one, so a reload leads back to its grid and not to the past
  // results.
  await page.reload();
  await titled(page, '九宫格答题');
  await page.waitForSelector('.cell');
  assert.equal(await page.locator('.cell.success').count(), 9);
});

test('compasses show as they are now, with the place in the game, also between two games', async () => {
  const member = shop.member();
  const { current } = quizOf(shop.mall.mall);
  // One solved problem, entered directly at the mall, gives the member a place in the ranking
  // without playing.
  if (current) playOf(current, member).solved.set(problems()[0]?.id ?? 0, Date.now());
  const page = await shop.visit('browser', 'compass.html', 'member');
  await page.waitForSelector('text=/你的排名: [1-9]/');
  // The page has already loaded its number. Coming back must show 31, not the one it remembered.
  member.compass = 31;
  await page.click('text=立即闯关');
  await titled(page, '九宫格答题');
  await page.click('[aria-label=返回]');
  await page.waitForSelector('.compasses b:text-is("31")');

  const quiz = quizOf(shop.mall.mall);
  quiz.current = undefined;
  await page.reload();
  await page.waitForSelector('text=暂无进行中的答题活动');
  await page.waitForSelector('.compasses b:text-is("31")');
  await page.click('text=立即闯关');
  await titled(page, '往期结果');
  // Whoever comes back finds the game that has begun meanwhile.
  quiz.current = current;
  // An event with `persisted` set is what a page gets when the browser brings it back from its
  // back/forward cache, where its scripts do not start afresh.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await titled(page, '九宫格答题');
});

test('who plays on after the end of a game comes to the past ones', async () => {
  const quiz = quizOf(shop.mall.mall);
  const { current } = quiz;
  const page = await shop.visit('browser', 'answer.html', 'member');
  for (const leave of ['text=提交', '[aria-label=返回]']) {
    // The copy has another id and an empty map of plays, so each round starts unsolved and the
    // original's results stay untouched.
    quiz.current = current && { ...current, id: current.id + 1, plays: new Map() };
    await page.reload();
    await page.click('text=开始答题');
    await page.click('.quiz-choices button >> nth=0');
    // The game ends while a problem is on the screen, so the page learns of it only from its next
    // request.
    quiz.current = undefined;
    await page.click(leave);
    if (leave === 'text=提交') await told(page, '答题活动已结束');
    else await page.click('#dialog button:text-is("确定")');
    await titled(page, '往期结果');
  }

  // It may also end between two problems.
  quiz.current = current && { ...current, id: current.id + 2, plays: new Map() };
  await page.reload();
  await page.click('text=开始答题');
  await give(page, solutionOf(0));
  await page.waitForSelector('text=进入下一关');
  quiz.current = undefined;
  await page.click('text=进入下一关');
  await told(page, '答题活动已结束');
  await titled(page, '往期结果');
  // Gives the mall its original game back, with the plays it had.
  quiz.current = current;
});

test('the tournament shows its poster, and is shared for whoever brought the guest', async () => {
  const page = await shop.visit('wechat', 'pubIndex.html?p=trainReg&user_referee=13600010004');
  const front = await frontFrame(page);
  await front.waitForSelector('img[alt="全国80分大奖赛 火热报名中"]');
  assert.equal(await front.title(), '全国80分大奖赛 火热报名中');
  const poster = front.locator('.tournament-poster img');
  // An image element exists before its file has arrived; a width above 0 shows that the picture
  // was really loaded.
  await until('the poster', () => poster.evaluate((image: HTMLImageElement) => image.naturalWidth > 0));
  await page.waitForFunction(() =>
    /p=trainReg&user_referee=13600010004$/.test(window.phone.shareMessage().link),
  );
});

test('a squad signs up, pays, and is found by its leader only; so does a member', async () => {
  const open = async (page: Page, address: string) => {
    await page.goto(`${shop.mall.url}/dist/pubIndex.html?p=trainReg${address}`);
    await page.waitForSelector('.tournament-poster');
    // Passed as a string, the call is evaluated among the page's own globals, and the test needs
    // no declaration for it.
    await page.evaluate('init_html()');
    await page.waitForSelector('.tournament');
  };
  const find = async (page: Page) => {
    await open(page, '&search=1');
    await page.fill('[aria-label=报名查询]', '13857126021');
    await page.press('[aria-label=报名查询]', 'Enter');
  };
  const page = await shop.newVisitor('browser', 'member');
  await open(page, '');
  await page.click('[aria-label^="参赛地点"]');
  await page.click('text=浙江省杭州市');
  await page.fill('[aria-label^="参赛队队名"]', '西湖队');
  await page.fill('[aria-label^="领队姓名"]', '林小满');
  await page.fill('[aria-label="手机号（必填）"]', '13857126021');
  await page.click('text=报名交费');
  await page.waitForURL(/authorise.*thirdSignUpPayment/);
  // The test stands in for the authorising service: it takes the return address out of the query,
  // already decoded, and goes there with a code.
  const payment = new URL(page.url()).searchParams.get('redirect_uri');
  await page.goto(`${payment}&code=known`);
  await page.click('button:has-text("支付")');
  await page.waitForURL(/p=trainReg/);
  await find(page);
  await page.waitForSelector('text=参赛队队名：西湖队');
  await page.waitForSelector('text=报名情况：已报名');

  await open(page, '');
  // The same labels occur more than once on the page, so the last match is taken to reach the
  // member's form and not the squad's.
  await page.fill('[aria-label="姓名（必填）"] >> nth=-1', '林小满');
  await page.click('[aria-label^="性别"] >> nth=-1');
  await page.click('.sheet >> text=女');
  await page.click('[aria-label^="出生年月"]');
  await page.click('[aria-label=年] >> text=1988年');
  await page.click('[aria-label=月] >> text=11月');
  await page.click('.day-picker >> text=确定');
  await page.click('[aria-label^="常住地"]');
  // Shanghai is named twice because it stands both as the province and as the city within it.
  for (const name of ['上海市', '上海市', '徐汇区'])
    await page.click(`.region-picker .entries button:text-is("${name}")`);
  await page.fill('[aria-label^="手机号码"]', '13857126021');
  await page.click('text=会费缴纳');
  await page.waitForURL(/authorise.*thirdSignUpPayment/);
  const dues = new URL(page.url()).searchParams.get('redirect_uri');
  await page.goto(`${dues}&code=known`);
  await page.click('button:has-text("支付")');
  await page.waitForURL(/p=trainReg/);
  await open(page, '&search=1');
  await page.fill('[aria-label=会员查询]', '13857126021');
  await page.press('[aria-label=会员查询]', 'Enter');
  // Only year and month were picked, and the day shows as the first.
  await page.waitForSelector('text=出生年月：1988年11月01日');
  await page.waitForSelector('text=入会情况：已入会');

  const guest = await shop.newVisitor('browser');
  // The same search with the same number finds nothing for a visitor who has not signed in.
  await find(guest);
  await told(guest, '没有查到报名信息');
});
