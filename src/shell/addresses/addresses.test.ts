/*
 * Checks how a written address becomes a destination, how a member's session is added to one, and
 * which key a page's web view gets. Most tests walk a table of addresses with the expected result
 * beside each, and pass the address as the assertion message, so a failure names its row. The
 * shared helpers build the surroundings and flatten a destination to one string, so that a row can
 * state page, window or nowhere as plain text.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { destinationOf, readPage, type Surroundings, viewKey, withSession, writePage } from './addresses';
import type { Query } from './query';

/**
 * The first folder is also the base for relative addresses. As in an installed app it is a file:
 * folder here, so a bare page name has to be recognised by its form, before any URL is built.
 */
const around = (query: Query = {}): Surroundings => ({
  folders: ['file:///app/www/', 'https://shop.mall.example/'],
  ownHosts: ['shop.mall.example', 'zorbu'],
  sisterHosts: ['shop.mall.example', 'health.mall.example'],
  officeHost: 'alliance.mall.example',
  query,
});

/** A destination in one line: the page with its query, or the address that the window loads. */
function lead(address: string, surroundings = around()): string {
  const destination = destinationOf(address, surroundings);
  if (!destination) return 'nowhere';
  return 'page' in destination ? writePage(destination.page) : `window ${destination.address}`;
}

/**
 * The address is encoded whole, so its own "?" and "&" stay inside the one parameter.
 */
const outside = (address: string) => `thirdParty.html?extraPageUrl=${encodeURIComponent(address)}`;

test('an address leads to a page of ours, to a site that is shown inside, or nowhere', () => {
  const cases: [address: string, leadsTo: string][] = [
    ['goodDetails?id=5', 'goodDetails.html?id=5'],
    ['goodDetails.html?id=5#top', 'goodDetails.html?id=5'],
    [' flashsale\n', 'flashsale.html'],
    ['alliance/index.html', 'alliance/index.html'],
    ['https://shop.mall.example/goodDetails.html?id=5', 'goodDetails.html?id=5'],
    ['http://shop.mall.example/goodDetails.html?id=5', 'goodDetails.html?id=5'],
    ['//SHOP.mall.example/goodDetails.html?id=5', 'goodDetails.html?id=5'],
    ['https://shop.mall.example', 'index.html'],
    ['https://shop.mall.example/?p=2#top', 'index.html?p=2'],
    ['https://shop.mall.example/alliance/', 'alliance/index.html'],
    ['https://shop.mall.example.evil.example/', outside('https://shop.mall.example.evil.example/')],
    ['https://shop.mall.example/download/mall.apk', 'window https://shop.mall.example/download/mall.apk'],
    ['https://alliance.mall.example/login?x=1', 'window https://alliance.mall.example/login?x=1'],
    ['https://news.example/a?b=1', outside('https://news.example/a?b=1')],
    ['//news.example/a', outside('https://news.example/a')],
    ['', 'nowhere'],
    ['#', 'nowhere'],
    ['javascript:alert(1)', 'nowhere'],
    ['data:text/html,x', 'nowhere'],
  ];
  // An address that begins with "//" takes its protocol from the base. Against the file: folder
  // "//news.example/a" would become a file: address and lead nowhere; against this one it becomes
  // https.
  const fromWeb = { ...around(), folders: ['https://shop.mall.example/'] };
  for (const [address, leadsTo] of cases) assert.equal(lead(address, fromWeb), leadsTo, address);
});

test("a member's session goes to the operator's own sites and to nobody else", () => {
  // The "&" in the token shows that values are encoded: unencoded, "a&b" would end the token at
  // "a".
  const session = { account: '138', token: 'a&b', id: 7 };
  // Hosts are compared with their port, so the local site is listed with its own.
  const sites = ['shop.mall.example', 'health.mall.example', 'health.localhost:5000'];
  const given = 'transfer.html?userAccount=138&token=a%26b&userid=7';
  // A row without a second entry expects its address back unchanged. In the others the file and
  // its query give way to the hand-over page, while a folder such as "sub/" stays. Plain http is
  // accepted for localhost only, and what stands before "@" is no host.
  const cases: [address: string, opened?: string][] = [
    ['https://health.mall.example/goodDetails.html?id=3', `https://health.mall.example/${given}`],
    ['https://health.mall.example', `https://health.mall.example/${given}`],
    ['https://health.mall.example/sub/index.html', `https://health.mall.example/sub/${given}`],
    ['http://health.localhost:5000/dist/index.html', `http://health.localhost:5000/dist/${given}`],
    ['http://health.mall.example/'],
    ['https://evil.example/health.mall.example/'],
    ['https://evil.example/?site=health.mall.example'],
    ['https://health.mall.example.evil.example/'],
    ['https://health.mall.example@evil.example/'],
    ['https://evil.example/shop.mall.example/zorbu/alliance.mall.example/index.html'],
  ];
  for (const [address, opened = address] of cases)
    assert.equal(withSession(address, session, sites), opened, address);

  // The address that is shown holds none of it; what already is a hand-over opens as it is.
  const site = 'https://health.mall.example/';
  assert.equal(lead(`${site}goodDetails.html?id=3`), outside(`${site}goodDetails.html?id=3`));
  assert.equal(lead(`${site}transfer.html?a=1&b=2`), `window ${site}transfer.html?a=1&b=2`);
  // The file name alone earns nothing: on a host that isn't listed, the same page is shown inside.
  assert.equal(
    lead('https://evil.example/transfer.html?a=1'),
    outside('https://evil.example/transfer.html?a=1'),
  );
});

test('the referrer and the source of the code go along from page to page', () => {
  // The generic page alone takes `com` and `f` along, and as 1 whatever their value was: `f` of 2
  // arrives as "f=1". One that the address already has is kept, as "com=3" is. A referrer that
  // reads "undefined" is dropped.
  const cases: [address: string, query: Query, leadsTo: string][] = [
    ['order', { user_referee: 'abc' }, 'order.html?user_referee=abc'],
    ['order?key=1', { user_referee: 'abc' }, 'order.html?key=1&user_referee=abc'],
    ['order', { user_referee: 'undefined', com: '1' }, 'order.html'],
    ['pubIndex?p=purse', { com: '1', f: '2' }, 'pubIndex.html?p=purse&com=1&f=1'],
    ['pubIndex?p=purse&com=3', { com: '1' }, 'pubIndex.html?p=purse&com=3'],
    ['https://a.example/', { user_referee: 'abc' }, `${outside('https://a.example/')}&user_referee=abc`],
  ];
  for (const [address, query, leadsTo] of cases) assert.equal(lead(address, around(query)), leadsTo, address);
});

test('web views are told apart by page, and the screens of the generic page by theirs', () => {
  // The key's parts come in a fixed order, whatever the order in the address, and absent ones
  // leave no dash. Parameters such as `com` don't count.
  const cases: Record<string, string> = {
    'goodDetails?id=5': 'goodDetails',
    'pubIndex?p=purse': 'purse',
    'pubIndex?p=purse&done=rollIn&com=1': 'purse-rollIn',
    'pubIndex?day=3&p=purse&done=rollIn': 'purse-rollIn-3',
  };
  for (const [address, key] of Object.entries(cases)) {
    const page = readPage(address);
    assert(page);
    assert.equal(viewKey(page), key);
  }
});
