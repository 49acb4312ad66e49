/*
 * Plays whole applications for a shop and for a dealer's card through the pages, with the
 * operator's refusals and approvals in between. What a page shows is checked in the browser; what
 * has arrived is read straight from the mall's records, which run in the same process. The tests
 * share one shop, so records stay from one test to the next, and the later applicants are members
 * 2, 3 and 4 to keep their applications apart. Several checks depend on texts and file names that
 * the helper for filling a step has made up, so the two have to change together.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { countOrders, dealerApplicationOf } from '../mall/data/dealers';
import { lineOf, markPaid, placeOrder } from '../mall/data/orders';
import { shopApplicationOf } from '../mall/data/shop-applications';
import { signedIn } from '../mall/visit';
import { giftBoxes } from '../src/agents/applyAuthorize/rules';
import { enterprise, pictureFields } from '../src/agents/shop-application/form';
import { arriveAt, openSharedShop, pressBack, sees, submitLogin, told, until } from './browser';

/**
 * Awaited before a test is registered, so each of them finds the mall running.
 */
const shop = await openSharedShop();

/**
 * The content is merely the bytes of the name, not an image that could be drawn; name and type are
 * what make it a picture here.
 */
const picture = (name: string) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) });

/**
 * Looks the record up anew at each call, and gives undefined as long as the member has no
 * application.
 */
const applicationOf = (id: number) => shopApplicationOf(shop.mall.mall, shop.member(id))?.merchant;

/** The operator decides, from the menu beside the phone. */
const decide = (phone: Page, step: string) =>
  Promise.all([phone.waitForResponse('**/back-office/**'), phone.click(`aside button:text-is("${step}")`)]);

/** Answers whatever a step asks for, with pictures wherever there may be some. */
async function fillStep(form: Page | Frame, heading: string): Promise<void> {
  // The lists of fields below are taken at once, without waiting. Before the heading is there,
  // they would hold the fields of the step before.
  await form.waitForSelector(`h2:has-text("${heading}")`);
  // A field that has a value keeps it. An empty one gets its own label, so later checks know what
  // to expect: 店铺联系人 holds "店铺联系人".
  for (const field of await form.$$('.shop-application input:not([type]):not([disabled]), input[type=text]'))
    if (!(await field.inputValue())) await field.fill((await field.getAttribute('aria-label')) ?? '');
  // The place makes the names differ within a step, as in 店铺信息0.a,b.png and 店铺信息1.a,b.png. The
  // comma and the second dot are there on purpose: the stored address has to end in .ab.png.
  for (const [place, chooser] of (await form.$$('input[type=file]')).entries())
    await chooser.setInputFiles(picture(`${heading}${place}.a,b.png`));
}

/**
 * Makes the choices that can't be typed: the column over two levels, the region and the
 * guarantees. It needs the step with these fields in front and ends with no sheet open.
 */
async function chooseShop(form: Page | Frame): Promise<void> {
  await form.click('text=请选择发布栏目');
  await form.click('.from-side >> text=Lumvia 商城');
  await form.click('.from-side >> text=下一步');
  await form.click('.from-side >> text=新鲜水果');
  await form.click('.from-side >> text=确认选择');
  // From the largest region to the smallest. Each call waits until an option with its label
  // exists, so a list may be filled only after the choice above it.
  await form.selectOption('[aria-label="请选择省份"]', { label: '浙江省' });
  await form.selectOption('[aria-label="请选择城市"]', { label: '杭州市' });
  await form.selectOption('[aria-label="请选择地区"]', { label: '西湖区' });
  await form.click('text=请选择商户保证');
  await form.click('.from-side >> text=正品保证');
  // Counting doesn't wait, but the click before it has already found the sheet open, so a zero
  // can't come from looking too early.
  assert.equal(await form.locator('.from-side >> text=规则').count(), 0);
  await form.click('.from-side >> text=确认选择');
  // The sheet has a 下一步 of its own. Were it still there, the caller's next click on that text
  // could meet the wrong button.
  await form.waitForSelector('.from-side', { state: 'detached' });
}

test('a company applies for a shop with every picture, is refused, changes it and is approved', async () => {
  // Two handles are in use from here: the phone takes the back button and the operator's menu,
  // while clicks on a form go to what arriveAt has returned.
  const phone = await shop.visit('app', 'opentype.html', 'member');
  const kinds = await arriveAt(phone, 'opentype.html');
  // Without a kind of shop this leads nowhere but to a message, and the same page takes the
  // choices that follow.
  await kinds.click('text=立即开店');
  await told(kinds, '请先请选择企业店类型');
  await kinds.click('text=企业开店');
  await kinds.click('text=专卖店');
  await kinds.click('text=立即开店');
  let form = await arriveAt(phone, 'enterprise.html');
  // An empty step must not be left either; the message names a field that is missing.
  await form.click('text=下一步');
  await told(form, '请输入代表人手机号');
  // The order is that of the form. The column, region and guarantees belong to the third step and
  // have to be chosen before 下一步.
  for (const heading of ['企业法定代表人基本信息', '店铺管理人基本信息', '店铺基本信息']) {
    await fillStep(form, heading);
    if (heading === '店铺基本信息') await chooseShop(form);
    await form.click('text=下一步');
  }
  await form.waitForSelector('h2:has-text("入驻企业信息")');
  // The phone's own button takes one step back, and nothing is lost.
  await pressBack(phone);
  await form.waitForSelector('h2:has-text("店铺基本信息")');
  // The value equals the label because fillStep has written it so.
  assert.equal(await form.inputValue('[aria-label="店铺联系人"]'), '店铺联系人');
  await form.click('text=下一步');
  // With an old licence there are more papers to show.
  await form.click('.option >> text="否"');
  await form.click('.option >> text="长期"');
  // Filled only after the two options, since the answer above brings further papers, whose file
  // fields would be missed otherwise.
  await fillStep(form, '入驻企业信息');
  // Goes on only when no picture shows its progress any longer.
  await form.waitForSelector('.picture-strip [role=progressbar]', { state: 'detached' });
  await form.click('text=下一步');
  await form.click('text=授权商标');
  await fillStep(form, '商标信息上传');
  await form.click('text=创建店铺');
  // The step is complete by now, so the agreement alone holds the application back.
  await told(form, '请先同意Lumvia平台合作协议，再提交!');
  await form.click('text=《Lumvia平台合作协议》');
  // The document opens over the whole phone, not within the form, so it is looked for and closed
  // there.
  await phone.waitForSelector('.reader iframe[src$="/js/ZORBU4.0.pdf"]');
  await phone.click('[aria-label="关闭文档"]');
  await form.click('text=我已经阅读并同意');
  await form.click('text=创建店铺');
  await sees(phone, '入驻申请');

  // Kept as the first state, with which the record is compared after the change.
  const sent = applicationOf(1);
  assert(sent);
  // Each picture field must hold one single address: the pattern allows no comma before the
  // folder, then wants twelve characters and .ab.png. The field's name is the message if one
  // fails.
  for (const { name } of pictureFields(enterprise))
    assert.match(String(sent[name]), /^http[^,]+\/openstore\/\w{12}\.ab\.png$/, name);
  // These come from choices rather than from typed text, so they show that the chosen entries
  // arrive as the values the mall keeps.
  const { businessLicenseDeadline, merchantColumn, merchantCityName, enterpriseType } = sent;
  assert.deepEqual(
    [businessLicenseDeadline, merchantColumn, merchantCityName, enterpriseType],
    ['长期', '1011', '杭州市', '2'],
  );
  // The chosen region and address have been turned into a point on the map.
  assert.equal(shopApplicationOf(shop.mall.mall, shop.member())?.anglex, '120.1302');

  await decide(phone, 'Refuse shop');
  // A person promises other things than a company does.
  const personal = await shop.visit('browser', 'individ.html', 'member');
  // The invitation to choose is still there, although 正品保证 was chosen in the company's
  // application.
  await personal.waitForSelector('text=请选择商户保证');
  const centre = await arriveAt(phone, 'personal.html');
  await centre.click('text=入驻申请');
  const again = await arriveAt(phone, 'opentype.html');
  // The kind chosen the first time is ticked and its list unfolded, so the next button works
  // without a new choice.
  await again.waitForSelector('.types:not(.folded) [type=radio]:checked');
  await again.click('text=立即开店');
  form = await arriveAt(phone, 'enterprise.html');
  await form.fill('[aria-label="代表人姓名"]', '林小满');
  // Three clicks lead from the first step to the fourth. Nothing is filled in between, so this
  // passes only if the form has brought back what was sent.
  for (let step = 1; step < 4; step += 1) await form.click('text=下一步');
  await form.waitForSelector('.option:has-text("长期") :checked');
  // Of two licences that are there, one goes and another comes.
  await form.setInputFiles('[aria-label="检测报告 点击上传"]', picture('new.png'));
  // The picture sent first stands at place 1 and the new one behind it, so this takes the old one
  // away.
  await form.click('.many:has-text("检测报告") [aria-label="删除图片 1"]');
  await form.click('text=下一步');
  // Consent isn't carried over from the first time; it is given again before the change is sent.
  await form.click('text=我已经阅读并同意');
  await form.click('text=修改店铺');
  // The click returns before the mall has stored anything, so the record is asked until the new
  // name is in it.
  await until('the change has arrived', () => applicationOf(1)?.proxyName === '林小满');
  const changed = applicationOf(1);
  // One address is left, and it is the new one: the old name ends in .ab.png, which doesn't fit
  // twelve characters followed directly by .png.
  assert.match(String(changed?.testReport), /^http[^,]+\/openstore\/\w{12}\.png$/);
  // Only two fields may differ from the first record. The report's address is taken from the
  // result itself, as its name can't be foretold and the line above has checked it.
  assert.deepEqual(changed, { ...sent, testReport: changed?.testReport, proxyName: '林小满' });

  await sees(phone, '意见反馈');
  await decide(phone, 'Approve shop');
  assert.deepEqual([shop.member().is_uog, shop.member().uog_state], [1, 1]);
});

test('a person applies, and a lost answer or a map that is silent neither doubles nor loses anything', async () => {
  const own = shop.member(2);
  const page = await shop.visit('browser', 'individ.html');
  await submitLogin(page, { account: own.user_account });
  await fillStep(page, '店铺信息');
  // Thirty characters fit. The longer text is turned down as a whole, not cut: the field still
  // holds thirty times 鲜 and no 果.
  await page.fill('[aria-label="店铺名称"]', '鲜'.repeat(30));
  await page.fill('[aria-label="店铺名称"]', '果'.repeat(31));
  assert.equal(await page.inputValue('[aria-label="店铺名称"]'), '鲜'.repeat(30));
  await chooseShop(page);
  // Has to be set before the click that it is meant for. The map stays silent here, and yet the
  // application has its point, 30.2594, at the end.
  shop.mall.next('geocode', { drop: true });
  await page.click('text=下一步');
  await fillStep(page, '开店人基本信息');
  await page.click('text=我已经阅读并同意');
  // The mall's answers to the application get lost each time, not just once. The applicant must
  // still be told of his success.
  shop.mall.next('phone/user/apply_agent_merchant', { lose: true, always: true });
  await page.click('text=创建店铺');
  await told(page, '创建店铺成功！');
  await arriveAt(page, 'personal.html');
  // A person's application has its own merchant type and leaves the enterprise type empty.
  assert.deepEqual([applicationOf(2)?.merchantType, applicationOf(2)?.enterpriseType], ['1', '']);
  assert.equal(shopApplicationOf(shop.mall.mall, own)?.angley, '30.2594');

  // Speaks to the mall directly as this member, so that the operator's decisions need no page.
  const ask = await signedIn(shop.mall, own.user_account);
  await ask('back-office/review-application', { of: 'shop', step: 'refuse' });
  // On another phone, too, the form asks for what he has sent before, and sends nothing without it.
  await page.evaluate(() => localStorage.removeItem('is_uog'));
  // The first question for the earlier application is refused. The form then has to show the
  // reason and a way to ask again, rather than empty fields that could be sent.
  shop.mall.next('phone/user/find_agent_merchant', { refuse: '系统繁忙' });
  await page.goto(page.url().replace('personal', 'individ'));
  await page.waitForSelector('text=系统繁忙');
  await page.click('text=重新加载');
  // An address that no map knows has no point.
  await page.selectOption('[aria-label="请选择省份"]', { label: '西藏自治区' });
  await page.selectOption('[aria-label="请选择城市"]', { label: '拉萨市' });
  await page.selectOption('[aria-label="请选择地区"]', { label: '城关区' });
  await page.click('text=下一步');
  // Having no point is a question to confirm, not an error: after 确定 the form goes on.
  await page.click('#dialog:has-text("您选择地址没有解析到结果!") >> text=确定');
  await page.click('text=我已经阅读并同意');
  await page.click('text=修改店铺');
  await told(page, '修改店铺成功!');
  // The former point, 30.2594, must not stay behind with the new address.
  assert.equal(shopApplicationOf(shop.mall.mall, own)?.angley, '');
  await ask('back-office/review-application', { of: 'shop', step: 'approve' });
  assert.equal(own.uog_state, 1);
  // Asks past the form, so it is the mall itself that has to turn down a change after the
  // approval.
  const late = await ask('phone/user/update_agent_merchant', { id: Number(applicationOf(2)?.id) });
  assert.equal(late.errMsg, '入驻申请已通过审核，不能修改');
});

for (const setting of ['safari', 'wechat'] as const) {
  test(`back takes one step through the application, and keeps its pictures (${setting})`, async () => {
    const page = await shop.visit(setting, 'opentype.html', 'member');
    await (await arriveAt(page, 'opentype.html')).click('text=个人开店');
    await (await arriveAt(page, 'opentype.html')).click('text=立即开店');
    const form = await arriveAt(page, 'individ.html');
    await fillStep(form, '店铺信息');
    await chooseShop(form);
    // The column chosen before opens the sheet again, and 下一步 leads to its second level. The two
    // presses on back then undo one level each: first the list, then the sheet.
    await form.click('text=新鲜水果');
    await form.click('.from-side >> text=下一步');
    await form.waitForSelector('.from-side >> text=确认选择');
    await pressBack(page);
    await form.waitForSelector('.from-side >> text=Lumvia 商城');
    await pressBack(page);
    await form.waitForSelector('.from-side', { state: 'detached' });
    await form.click('text=下一步');
    await fillStep(form, '开店人基本信息');
    // The second step is visited twice with the form's own buttons. A single press on back must
    // still lead to the first step, not to an earlier visit.
    await form.click('text=上一步');
    await form.click('text=下一步');
    await form.waitForSelector('h2:has-text("开店人基本信息")');
    await pressBack(page);
    await form.waitForSelector('h2:has-text("店铺信息")');
    assert.equal(await form.locator('.tile img').count(), 2);
    await form.click('text=下一步');
    await form.waitForSelector('h2:has-text("开店人基本信息")');
    assert.equal(await form.locator('.tile img').count(), 2);
    await pressBack(page);
    await form.waitForSelector('h2:has-text("店铺信息")');
    // On the first step nothing is left to undo within the form, so this press leaves it.
    await pressBack(page);
    await arriveAt(page, 'opentype.html');
  });
}

test('who has to sign in again, or goes back in the browser, finds his application as he has left it', async () => {
  const own = shop.member(3);
  const page = await shop.visit('browser', 'individ.html');
  await page.waitForSelector('text=确认');
  // Somebody else has changed his application in this tab.
  await page.evaluate(() => Object.assign(sessionStorage, { recordsOf: '2', phoneMerchant: '{"id":1}' }));
  await submitLogin(page, { account: own.user_account });
  await fillStep(page, '店铺信息');
  // The records in this tab were marked as those of 2. Once member 3 has signed in, they must be
  // gone and not fill his form.
  assert.equal(await page.evaluate(() => sessionStorage.getItem('phoneMerchant')), null);
  await chooseShop(page);
  await page.click('text=下一步');
  await fillStep(page, '开店人基本信息');
  await page.click('text=我已经阅读并同意');
  // The mall forgets who is signed in while the form is still open, so sending leads to the login.
  // Afterwards the same step has to be back with its two pictures.
  shop.mall.mall.sessions.clear();
  await page.click('text=创建店铺');
  await submitLogin(page, { account: own.user_account });
  await page.waitForSelector('h2:has-text("开店人基本信息")');
  assert.equal(await page.locator('.tile img').count(), 2);

  await page.reload();
  // No browser keeps pictures of a page that it leaves: the form begins where one is missing.
  await page.waitForSelector('h2:has-text("店铺信息")');
  // Texts and choices outlast the reload, so only the pictures have to be given again.
  assert.equal(await page.inputValue('[aria-label="店铺地址"]'), '店铺地址');
  await page.waitForSelector('text=新鲜水果');
});

test('a dealer is refused, applies again, and has his card once he is approved', async () => {
  const own = shop.member(4);
  const ask = await signedIn(shop.mall, own.user_account);
  // Decides on this member's application as the operator would, while his page stays open.
  const review = (step: string) => ask('back-office/review-application', { of: 'dealer', step });
  const page = await shop.visit('browser', 'applyAuthorize.html?qua=1');
  await submitLogin(page, { account: own.user_account });
  await page.click('text=提交申请');
  await told(page, '请输入您的姓名');
  await page.fill('[aria-label="姓名"]', '陈立秋');
  await page.fill('[aria-label="身份证号码"]', '330106198004051234');
  await page.fill('[aria-label="手机号码"]', own.user_phone);
  await page.click('text=请选择地址');
  // One tap for each level; the names of the next level can be tapped only when they have come.
  for (const name of ['浙江省', '杭州市', '西湖区'])
    await page.click(`.region-picker .entries >> text=${name}`);
  await page.click('[aria-label^="经销区域"]');
  await page.waitForSelector('.choose-one');
  // His level allows no whole province.
  assert.deepEqual(await page.locator('.choose-one li').allTextContents(), ['市', '区/县']);
  await page.click('.choose-one >> text="市"');
  await page.click('text=提交申请');
  await page.waitForSelector('text=已提交，审核中');

  await review('refuse');
  // He comes back to the page, which a browser has kept.
  await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await page.waitForSelector('text=身份证号码与姓名不符');
  // Seeing a refusal doesn't count as having read the card; the mark is set only after the
  // approval, further down.
  assert.equal(dealerApplicationOf(shop.mall.mall, own)?.isRead, 0);
  // The new application starts from the old one: only the number is changed before it is sent.
  await page.click('text=重新申请');
  await page.fill('[aria-label="身份证号码"]', '330106198004051238');
  await page.click('text=提交申请');
  await told(page, '提交申请成功');
  await page.waitForSelector('text=已提交，审核中');
  await review('approve');
  // An order for the large gift box counts for him.
  const boxes = () => dealerApplicationOf(shop.mall.mall, own)?.bigGiftNumber ?? 0;
  // Counts from the first of January, at midnight in this machine's time zone.
  const thisYear = () =>
    countOrders(shop.mall.mall, own, giftBoxes, new Date(new Date().getFullYear(), 0).getTime());
  // Taken before the order, so that the growth is checked and not a total.
  const before = [boxes(), thisYear()];
  const [box] = giftBoxes.map((id) => shop.mall.mall.products.get(id));
  assert(box);
  const { merchant_id, merchant_name } = box;
  const sums = { total_amount: 1980, total_integral: 0, advance_pay: 1 };
  const product_list = [lineOf(box, '')];
  // Placed and paid directly in the mall, as only the counting matters here.
  markPaid(placeOrder(shop.mall.mall, own, { merchant_id, merchant_name, ...sums, product_list }), 1, own);
  await page.goto(page.url().replace('?qua=1', ''));
  await page.click('text=查看资质');
  await page.waitForSelector('text=市级授权经销商');
  // Both counts, read afresh, have grown by exactly one.
  assert.deepEqual([boxes() - 1, thisYear() - 1], before);
  // The yearly goal is 240, so a single box this year would leave 239 to do.
  await page.waitForSelector(`.dealer-figures:has-text("年度待完成") dd:text-is("${240 - thisYear()}")`);
  await page.waitForSelector(`.dealer-figures div:has-text("大礼包") dd:text-is("${boxes()}")`);
  await until('the card is read', () => dealerApplicationOf(shop.mall.mall, own)?.isRead);
  // From now on he gets there at once.
  await page.goto(page.url().replace('?qua=1', ''));
  // The address without ?qua=1 now leads on to the card by itself, with no click on 查看资质.
  await arriveAt(page, 'applyAuthorize.html?qua=1');
  await page.click('text=相关资质');
  const isPaper = (address: string) => address.endsWith('/image/icon/quafile/005.pdf');
  // The wait begins before the click, or the request could be over unnoticed. It listens to the
  // whole context because the paper needn't open in this page.
  await Promise.all([
    page.context().waitForEvent('request', (request) => isPaper(request.url())),
    page.click('text=Morvanevad检测报告'),
  ]);
  assert(!isPaper(page.url()));
});
