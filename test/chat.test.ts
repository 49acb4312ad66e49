import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import { arriveAt, frontFrame, openSharedShop, pressBack, submitLogin, until } from './browser';

const honey = 'goodDetails.html?id=10205';
const list = 'websocketList.html?serviceAccount=kf0002';
const clerk = { account: '13600010004' };

const shop = await openSharedShop();

/** Opens the conversation on a product's page, and gives the frame that shows it. */
async function askShop(page: Page): Promise<Frame> {
  const product = await frontFrame(page);
  await product.click('text=客服');
  return chatIn(product);
}

async function chatIn(product: Page | Frame): Promise<Frame> {
  const frame = await (await product.waitForSelector('.chat-panel iframe')).contentFrame();
  assert(frame);
  await frame.waitForSelector('.say');
  return frame;
}

/** Signs the clerk in, who is led to the list of his shop. */
async function openList(page: Page): Promise<Frame> {
  await until('he is asked who he is', async () => (await frontFrame(page)).url().includes('login.html'));
  await submitLogin(await frontFrame(page), clerk);
  const shown = await arriveAt(page, list);
  await shown.waitForSelector('.shoppers li');
  return shown;
}

async function say(chat: Page | Frame, text: string): Promise<void> {
  await chat.fill('.say input', text);
  await chat.press('.say input', 'Enter');
}

const sees = (chat: Page | Frame, text: string) => chat.waitForSelector(`.said >> text="${text}"`);
const all = (chat: Page | Frame) => chat.locator('.said').allInnerTexts();

test('a shopper asks a shop, whose clerk answers; what a broken connection holds up arrives once', async () => {
  const page = await shop.visit('browser', honey, 'member');
  const chat = await askShop(page);
  await sees(chat, '我想咨询产品 "秦岭土蜂蜜 500g 当季新蜜 无添加 农家直发"');
  await until('the mall keeps it', () => shop.asked('websocket/add_messages').length);
  const phone = await shop.visit('app', list);
  const shoppers = await openList(phone);
  const badge = shoppers.locator('li', { hasText: '林小满' }).locator('.badge-count');
  const before = Number(await badge.innerText().catch(() => 0));

  // The mall has heard the first, though its answer is lost; the others are written meanwhile.
  shop.mall.next('chat', { lose: true });
  await say(chat, '一');
  await say(chat, '二');
  await say(chat, '三');
  await sees(chat, '三');
  await until('the clerk is told of each', async () => Number(await badge.innerText()) === before + 3);

  await shoppers.click('text=林小满');
  const answering = await arriveAt(phone, 'websocket.html?a=kf0002&b=13857126021&service=1');
  await sees(answering, '三');
  await phone.evaluate(() => window.phone.setOnline(false));
  await answering.waitForSelector('.broken');
  await say(answering, '四');
  await answering.waitForSelector('.waiting >> text=四');
  await say(chat, '五');
  await sees(chat, '五');
  await phone.evaluate(() => window.phone.setOnline(true));
  await answering.waitForSelector('.waiting', { state: 'detached' });
  for (const side of [chat, answering]) await Promise.all([sees(side, '四'), sees(side, '五')]);
  const order = (texts: string[]) => texts.filter((text) => /^[一二三四五]$/.test(text)).join('');
  for (const side of [chat, answering]) assert.match(order(await all(side)), /^一二三(四五|五四)$/);

  await page.reload();
  await page.click('text=客服');
  const again = await chatIn(page);
  await sees(again, '四');
  assert.match(order(await all(again)), /^一二三(四五|五四)$/);
  await pressBack(phone);
  const back = await arriveAt(phone, list);
  await back.locator('li', { hasText: '林小满' }).locator('.badge-count').waitFor({ state: 'detached' });
});
