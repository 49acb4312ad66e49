/*
 * Bundles the desktop frame into one script, puts it into a loaded page of the shop and shows all
 * its parts at once, for a guest and then for a member. The bundle carries no copy of the shell or
 * of Preact but reads them from the page's global Shell, so the page must be ready before the
 * script is added. After that the test compares texts and links, and tries what opens and closes
 * under the pointer.
 */
import assert from 'node:assert/strict';
import { resolve } from 'node:path';
import { test } from 'node:test';
import { build } from 'esbuild';
import type * as Frame from '../src/alliance/desktop-frame';
import { openSharedShop } from './browser';

/**
 * The bundle sets this global through globalName; like Shell it can be reached only from code that
 * runs in the page.
 */
declare const DesktopFrame: typeof Frame;
declare const Shell: { show: (screen: unknown) => void };

const shop = await openSharedShop();

/** The frame as a script of its own, which takes from the page what all pages share. */
async function frameScript(): Promise<string> {
  // Says for each import which expression in the page replaces it. Hooks and signals work only
  // with the Preact that renders them, so a second copy in the bundle would break them.
  const shared: Record<string, string> = {
    shell: 'Shell',
    preact: 'Shell.$preact',
    'preact/hooks': 'Shell.$hooks',
    'preact/jsx-runtime': 'Shell.$jsx',
    '@preact/signals': 'Shell.$signals',
  };
  const { outputFiles } = await build({
    entryPoints: [resolve(import.meta.dirname, '../src/alliance/desktop-frame.tsx')],
    bundle: true,
    write: false,
    format: 'iife',
    globalName: 'DesktopFrame',
    jsx: 'automatic',
    jsxImportSource: 'preact',
    loader: { '.css': 'empty' },
    plugins: [
      {
        name: 'shared',
        setup({ onResolve, onLoad }) {
          // Whatever this pattern catches needs an entry in shared; without one the module would
          // be undefined.
          const names = /^(shell|preact(\/.+)?|@preact\/signals)$/;
          onResolve({ filter: names }, ({ path }) => ({ path, namespace: 'shared' }));
          // As a CommonJS module it needs no list of exports: a named import becomes a property
          // read on the shared object.
          onLoad({ filter: /./, namespace: 'shared' }, ({ path }) => ({
            contents: `module.exports = ${shared[path]}`,
          }));
        },
      },
    ],
  });
  return outputFiles[0]?.text ?? '';
}

test('the desktop frame shows who is there, where he is, and opens what is pointed at', async () => {
  const script = await frameScript();
  for (const as of ['guest', 'member'] as const) {
    const page = await shop.visit('browser', 'aboutUs.html?p=foodcourt&key=1', as);
    await page.setViewportSize({ width: 1200, height: 800 });
    // The page's own start has to be over, or its screen could come over the one shown here.
    await page.waitForFunction(() => !document.querySelector('#page.loading'));
    await page.addScriptTag({ content: script });
    await page.evaluate(() => {
      const cell = { url: '', src: '', title: '蜂蜜', price: 50, subtitle: '当季' };
      const link = [
        { url: 'a.html', title: '茶' },
        { url: '', title: '酒' },
      ];
      Shell.show([
        DesktopFrame.set_top_html(),
        DesktopFrame.set_logo(),
        DesktopFrame.set_nav('foodcourt'),
        DesktopFrame.get_tab(['一', '二']),
        DesktopFrame.get_goods([cell], '', '1'),
        DesktopFrame.get_top({ title: '好物', isMore: true, moreUrl: 'more.html', link }),
        DesktopFrame.get_ad({ url: 'advert.html', src: 'head.svg' }),
        DesktopFrame.get_footer(),
        DesktopFrame.set_breadcrumb(link),
        DesktopFrame.get_address_part('wallet'),
        DesktopFrame.set_cartBox(),
      ]);
    });
    const top = await page.innerText('.desktop-top > ul');
    // The member's number appears masked, with four stars in its middle.
    assert.match(top, as === 'guest' ? /登录\s+注册/ : /138\*\*\*\*6021/);
    assert.equal(await page.innerText('.desktop-nav [aria-current]'), '个护美妆');
    assert.equal(await page.innerText('.desktop-breadcrumb'), '茶>酒');
    assert.equal(await page.getAttribute('.desktop-advert a', 'href'), 'advert.html');
    // The entry for the place where one already is must not be a link.
    assert.equal(await page.locator('.desktop-account [aria-current] a').count(), 0);

    await page.hover('.desktop-top >> text=APP');
    await page.waitForSelector('text=下载领取新人专享');
    // Pointing at the second entry opens its panel and closes the first one, so the two don't
    // stand open together.
    await page.hover('.desktop-top >> text=客户服务');
    await page.waitForSelector('text=意见建议');
    assert.equal(await page.isVisible('text=下载领取新人专享'), false);
    await page.click('.desktop-nav >> text=购物车');
    // A click inside the cart leaves it open, which the count of its rows confirms; the click on
    // the footer, outside it, closes it.
    await page.click('.desktop-cart >> text=总计');
    assert.equal(await page.locator('.desktop-cart li').count(), 5);
    await page.click('.desktop-footer');
    await page.waitForSelector('.desktop-cart', { state: 'detached' });
  }
});
