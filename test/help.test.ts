/*
 * Drives the help page and the question base through a browser against one shared mall. The first
 * test goes from a failed load through a search to the feedback link and back. The second copies
 * an answer, corrects one across a forced sign-in and adds new ones, then compares the saves that
 * reached the mall with what was typed. That log grows over the whole test, so the order of the
 * steps decides what the later checks find in it.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { openSharedShop, submitLogin, told } from './browser';

const shop = await openSharedShop();

test('a newcomer finds an answer, and tells the mall when it is none', async () => {
  const page = await shop.newVisitor('browser');
  // The refusal holds for one request, so the tap on 重新加载 gets the real list.
  shop.mall.next('common/common_problem', { refuse: '系统繁忙，请稍后再试' });
  await page.goto(`${shop.mall.url}/dist/noviceBaike.html`);
  await page.click('text=重新加载');
  await page.waitForSelector('text=多久能收到货？');
  // The blanks and the small letters are there on purpose, as the search has to find a title that
  // is spelled WeChat.
  await page.fill('[aria-label=搜索问题]', ' wechat ');
  assert.deepEqual(await page.locator('.help li').allInnerTexts(), ['如何绑定WeChat账号？']);
  await page.click('.help li button');
  await page.waitForSelector('text=绑定后可以一键登录');
  await page.click('text=没有解决？告诉我们');
  await page.waitForURL(/login\.html\?redirect=feedback/);
  // Who turns back finds what he had found.
  await page.goBack();
  await page.waitForSelector('.help li');
  assert.equal(await page.locator('.help li').count(), 1);
});

test('an answer is found and copied, corrected, and added in several phrasings', async () => {
  // Reads the saves so far from the log, oldest first, including those that the mall refused.
  const base = async () => {
    const found = shop.asked('esProblem/saveOrUpdate');
    return found.map(({ params }) => [params.id, params.title, params.content]);
  };
  const page = await shop.visit('browser', 'esProblem.html?keyword=%E9%80%80%E6%AC%BE&type=2');
  // Without this permission the page could not read back what the copy button has put on the
  // clipboard.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.waitForSelector('.tab[aria-current] >> text=模糊查找');
  await page.click('.answer-list li:has-text("怎样申请退款") >> text=复制');
  await told(page, '复制成功');
  assert.match(await page.evaluate(() => navigator.clipboard.readText()), /^打开订单/);
  await page.click('[aria-label=清除]');
  await page.click('text="搜索"');
  await page.click('.hot-answers >> text=红包');
  await page.waitForSelector('.tab[aria-current] >> text=精确查找');
  await page.waitForSelector('text=没有其他更多相关内容');
  assert.equal(await page.locator('.answer-list li').count(), 2);

  await page.goto(`${shop.mall.url}/dist/esProblem.html?classify=1`);
  await page.click('text=去登录');
  await submitLogin(page);
  await page.fill('[aria-label=新增问题]', '提现');
  await page.click('text=搜索题库');
  // A lone blank counts as no answer. The list of saves checked below has no entry for it, so the
  // form stops it before it is sent.
  await page.fill('.answer-group textarea', ' ');
  await page.click('text=提交');
  await told(page, '答案不能为空');
  await page.fill('.answer-group textarea', '不能提现，只能抵扣。');
  // What was corrected is there again after signing in anew.
  shop.mall.next('esProblem/saveOrUpdate', { refuse: '请重新登录', status: '-999' });
  await page.click('text=提交');
  await submitLogin(page);
  await page.waitForSelector('.answer-group');
  assert.equal(await page.inputValue('.answer-group textarea'), '不能提现，只能抵扣。');
  await page.click('text=提交');
  await told(page, '修改成功');
  const correction = ['2', '红包可以提现吗？', '["不能提现，只能抵扣。"]'];
  // The correction is there twice: once from the attempt that was refused with -999, and once from
  // the one after signing in.
  assert.deepEqual(await base(), [correction, correction]);

  await page.click('.answer-base >> text=新增问题');
  await page.click('text=添加问答问法');
  await page.fill('[aria-label="新增问题 1"]', '能开发票吗？');
  await page.fill('[aria-label="新增问题 2"]', '多久发货？');
  await page.click('text=新增答案');
  await page.click('text=新增答案');
  await page.locator('textarea').first().fill('可以，下单时填写抬头。');
  await page.locator('textarea').last().fill('电子发票发到邮箱。');
  await page.click('text=提交');
  // The two phrasings are saved by separate requests with the same answers, so one can succeed
  // while the other is refused.
  await told(page, '新增成功');
  await told(page, '“多久发货？”已经有了');
  // What the mall has taken is gone from the form; what it has refused can be put in other words.
  assert.equal(await page.locator('.answer-group input').count(), 1);
  assert.equal(await page.inputValue('.answer-group input'), '多久发货？');
  await page.fill('.answer-group input', '发票在哪里开？');
  await page.click('text=提交');
  await told(page, '新增成功');
  const answers = '["可以，下单时填写抬头。","电子发票发到邮箱。"]';
  // The first two entries are the corrections from above. New questions have no id, and the
  // refused phrasing is logged like the others.
  assert.deepEqual((await base()).slice(2), [
    [undefined, '能开发票吗？', answers],
    [undefined, '多久发货？', answers],
    [undefined, '发票在哪里开？', answers],
  ]);
  assert.equal(await page.inputValue('.answer-group input'), '');
});
