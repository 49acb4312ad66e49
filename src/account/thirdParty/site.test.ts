/*
 * Checks how siteAt classifies addresses and how readable rewrites an article, against an invented
 * operator with three sites and two open hosts.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { readable, siteAt } from './site';

/**
 * The first site sets the shared domain: "shop.mall.example" without its first label is
 * ".mall.example". The dot it keeps is why "othermall.example" doesn't count as the operator's.
 */
const operator = {
  sites: { 1: '//shop.mall.example', 2: '//health.mall.example', 21: '//near.mall.example' },
  titles: { 2: '健康', 21: '附近小店' },
  open: ['files.mall.example', 'relay.mall.example'],
};

test('an outside page is judged by its host, and is a web page or nothing', () => {
  // The addresses are written just as URL.href returns them, since the result is compared with the
  // input unchanged.
  const cases: [address: string, weChat: boolean, own: boolean, title?: string][] = [
    ['https://news.example/weixin?from=//health.mall.example', false, false],
    ['https://mp.weixin.example/s/5?x=https://near.mall.example/', true, false],
    ['https://health.mall.example/?to=weixin', false, true, '健康'],
    ['https://agent.mall.example/a.pdf', false, true],
    // Members upload to the one, and the other passes on whatever it is asked for.
    ['https://files.mall.example/a.pdf', false, false],
    ['https://relay.mall.example/https://evil.example/', false, false],
    ['https://othermall.example/', false, false],
    ['https://mall.example.evil.example/', false, false],
    ['https://health.mall.example@evil.example/', false, false],
  ];
  for (const [address, isWeChat, isOwn, title] of cases)
    assert.deepEqual(
      siteAt(address, operator),
      { address, isWeChat, isOwn, host: new URL(address).host, title },
      address,
    );
  // These either fail to parse without a base, like the relative one, or parse with a scheme other
  // than http and https.
  for (const address of [
    '',
    'javascript:alert(1)',
    'data:text/html,x',
    'file:///etc/passwd',
    'goodDetails?id=5',
  ])
    assert.equal(siteAt(address, operator), null, address);
});

test('an article keeps its addresses and loses its scripts', () => {
  const article =
    '<img data-src="https://a.example/1"><script>a()</script><p>https://b.example</p><SCRIPT>b()</SCRIPT>';
  // The quote in the address has to become %22, or it would end the href early. The pattern runs
  // to the end of the text, so a script left in either case of letters would fail it.
  assert.match(
    readable(article, 'https://weixin.example/"><s'),
    /<base href="https:\/\/weixin\.example\/%22><s" target="_self">.*<\/style><img src="https:\/\/a\.example\/1"><p>https:\/\/b\.example<\/p>$/,
  );
});
