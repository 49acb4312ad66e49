/*
 * Opens the shop of one tenant and checks, in a browser and in the app, where the codes on its
 * pages lead and which colours the phone's status bar takes.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { arriveAt, openSharedShop } from './browser';

/** It has a shop and nothing beside it. */
const shop = await openSharedShop({ tenant: 'moltashop' });

test("where agents have no site, members' codes lead to the shop's own pages", async () => {
  const page = await shop.visit('browser', 'order.html?key=2', 'member');
  const linkIn = async (picture: string) => {
    const code = (await page.getAttribute(picture, 'src')) ?? '';
    // The picture's file name, between codes/ and .svg, is the link itself in base64url, so the
    // target can be read without scanning anything. The patterns below leave the port open, since
    // it belongs to the running shop.
    return Buffer.from(/codes\/(.+)\.svg/.exec(code)?.[1] ?? '', 'base64url').toString();
  };
  await page.click('text="到店自取"');
  assert.match(
    await linkIn('.code-card img'),
    /^http:\/\/shop\.localhost:\d+\/dist\/selfMade\.html\?user_id=1$/,
  );

  await page.goto(`${shop.mall.url}/dist/verify_detail.html?id=1`);
  assert.match(await linkIn('.code img'), /^http:\/\/shop\.localhost:\d+\/dist\/verify_affirm\.html\?id=1&/);
});

test("in the app the phone's status bar has the mall's own colours", async () => {
  const phone = await shop.visit('app', 'personal.html', 'member');
  await arriveAt(phone, 'personal.html');
  await phone.waitForFunction(() => window.phone.statusBar().background === '#17382e');
  // Its head is as dark.
  assert.equal((await phone.evaluate(() => window.phone.statusBar())).text, 'light');
});
