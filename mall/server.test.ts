/*
 * Tests the mall's server from outside, over HTTP and WebSocket, and looks into its memory where a
 * reply alone would not prove what happened. Each test gets a new mall, so sessions, mishaps and
 * records don't carry over. The temporary folder is shared by the whole file, and the built client
 * inside it appears only when the test of the package writes it, so later tests that ask for
 * `/dist/` files need that one to have run.
 */
import assert from 'node:assert/strict';
import { randomBytes } from 'node:crypto';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { after, before, beforeEach, test } from 'node:test';
import { brotliDecompressSync } from 'node:zlib';
import WebSocket from 'ws';
import { playOf, quizOf } from './data/quiz';
import { makeHostile } from './hostile';
import { type Running, startMall } from './server';
import { signedIn, visit } from './visit';

const record = 'phone/password/find_user_byid';
let folder: string;
let mall: Running;

before(async () => {
  folder = await mkdtemp(join(tmpdir(), 'mall-'));
});
after(() => rm(folder, { recursive: true }));

beforeEach(async (context) => {
  // The name of a test switches the mall's hostile mode on: renaming one that starts with
  // "hostile" would switch it off.
  mall = await startMall({ package: join(folder, 'dist'), hostile: context.name.startsWith('hostile') });
});
test.afterEach(() => mall.close());

/** Asks one of the mall's hosts, with the path as it stands: `fetch` would tidy it. */
function fetchFrom(
  name: string,
  path: string,
  headers = {},
  body?: Buffer,
): Promise<{ status?: number; body: Buffer }> {
  const to = { host: '127.0.0.1', port: mall.port, path, method: body ? 'POST' : 'GET' };
  return new Promise((resolve, reject) => {
    request({ ...to, headers: { host: `${name}.localhost`, ...headers } }, async (answer) =>
      resolve({ status: answer.statusCode, body: await buffer(answer) }),
    )
      .on('error', reject)
      .end(body);
  });
}

test('a session belongs to the member who signed in, until he signs out', async () => {
  const guest = visit(mall);
  const wrong = await guest('user_login', { user_account: '13857126021', user_password: 'lumvia2026' });
  assert.deepEqual([wrong.status, wrong.data], ['1', null]);
  assert.equal((await guest(record)).status, '-999');

  const member = await signedIn(mall);
  const { data } = await member<Record<string, unknown>>(record, { id: 1 });
  assert.deepEqual([data.user_name, data.discount], ['林小满', '95,90']);
  assert.ok(!('password' in data) && !('paypassword' in data));
  assert.equal((await member(record, { id: 2 })).status, '1', 'the record of somebody else');
  const addresses = 'phone/user/find_user_address';
  assert.equal((await member(addresses, { userId: 4 })).status, '0', 'he may have customers');
  const newcomer = await signedIn(mall, '13600010003');
  assert.equal((await newcomer(addresses, { userId: 4 })).status, '1', 'the addresses of somebody else');

  // A Map keeps the order of insertion, so the first token is that of the member who signed in
  // before the newcomer.
  const [token = ''] = mall.mall.sessions.keys();
  assert.equal((await visit(mall, { useraccount: '13857126021', token: 'guessed' })(record)).status, '-999');
  // A genuine token is not enough: the account in the header must belong to the member whose
  // session it is.
  assert.equal((await visit(mall, { useraccount: '13600010002', token })(record)).status, '-999');

  await member('phone/user/login_out');
  assert.equal((await member(record)).status, '-999');
});

test('a test decides what happens to a request', async () => {
  const member = await signedIn(mall);
  const register = (clientid: string) => member('phone/user/update_user_equipment', { clientid });
  // Read from the mall's memory, since after a broken connection no reply tells whether the
  // request took effect.
  const known = () => mall.mall.members.get(1)?.clientid;

  // A mishap is used up by the request that meets it, so "b" goes through. This one is refused
  // before its answer runs, which is why the id stays empty.
  mall.next('phone/user/update_user_equipment', { refuse: '您操作过快，请稍后在试!' });
  assert.equal((await register('a')).errMsg, '您操作过快，请稍后在试!');
  assert.equal(known(), '');
  assert.equal((await register('b')).status, '0', 'only the next request');

  mall.next('phone/user/update_user_equipment', { drop: true });
  await assert.rejects(register('c'));
  assert.equal(known(), 'b', 'the request never arrived');
  // `always` keeps the mishap in place, so "e" fails as well, until `next` is called with the path
  // alone.
  mall.next('phone/user/update_user_equipment', { lose: true, always: true });
  await assert.rejects(register('d'));
  assert.equal(known(), 'd', 'only the reply was lost');
  await assert.rejects(register('e'));
  mall.next('phone/user/update_user_equipment');
  assert.equal((await register('f')).status, '0');

  await member('phone/user/no_such_thing', { id: 5 });
  // Only the unknown path is listed: requests that were refused, dropped or lost on purpose don't
  // count as unanswered.
  assert.deepEqual(mall.unanswered, ['phone/user/no_such_thing']);
  assert.equal(mall.asked.at(-1)?.params.id, '5');
});

test('a form is done once under its key, whatever others under it are refused for', async () => {
  const ask = await signedIn(mall);
  const own = mall.mall.members.get(1);
  const { current, problems } = quizOf(mall.mall);
  assert(own && current);
  const payee = { source_user_id: 10, source_user_account: '13710010002' };
  const transfer = { ...payee, je_jf_type: 1, number: 100, idempotency_key: 'transfer' };
  const before = own.user_balance;
  // All five share one key. The refusal of "a" doesn't use it up, so "b" is carried out. "c" then
  // succeeds despite its wrong password, because the key is already done, and like "d" it is
  // marked as repeated; the browser's own second "b" is not.
  const tries: [attempt: string, user_paypassword: string, status: string, isRepeated?: true][] = [
    ['a', '111111', '1'],
    ['b', '202718', '0'],
    // The browser has sent it again by itself.
    ['b', '202718', '0'],
    // It is the one that was done.
    ['c', '111111', '0', true],
    ['d', '202718', '0', true],
  ];
  for (const [attempt, user_paypassword, status, isRepeated] of tries) {
    const reply = await ask('phone/huzhuan/add_hu_zhuan_je', { ...transfer, attempt, user_paypassword });
    assert.deepEqual([reply.status, reply.isRepeated], [status, isRepeated]);
  }
  // A transfer of 100 costs 105 here. Had it been done twice, 210 would be gone.
  assert.equal(own.user_balance, before - 105);

  // A wrong answer is refused, and takes an attempt all the same.
  const problemId = problems[0]?.id ?? 0;
  const answer = { problemId, answer: '撒一点糖', idempotency_key: 'answer' };
  for (let time = 0; time < 2; time += 1) {
    const { errMsg } = await ask('phone/gameAnswerUser/insertUserAnswer', answer);
    assert.equal(errMsg, '不好意思打错了!');
  }
  // The replies above are checked only for their message, so the attempts left are read from the
  // quiz itself.
  assert.equal(playOf(current, own).tries.get(problemId)?.left, 2);
});

test('the package is served as it is on disk, and nothing beside it', async () => {
  await mkdir(join(folder, 'dist'), { recursive: true });
  await writeFile(join(folder, 'secret.txt'), 'secret');
  await writeFile(join(folder, 'dist', 'shell.js'), 'let a = 1;\n'.repeat(200));
  // The file beside the package does exist, so a 404 means that it was withheld. `new URL` in the
  // server already resolves `..` and `%2e%2e`, which leads out of `/dist/`; `..%2f` stays as it is
  // and reaches the code that serves the files, as do the two odd escapes at the end.
  for (const path of [
    '/dist/../secret.txt',
    '/dist/..%2fsecret.txt',
    '/dist/%2e%2e/secret.txt',
    '/dist/%00',
    '/dist/%',
  ]) {
    assert.equal((await fetchFrom('shop', path)).status, 404, path);
  }

  // 200 lines of 11 characters make 2200 bytes, enough to be compressed; of the two encodings
  // offered, Brotli is preferred.
  const packed = await fetchFrom('shop', '/dist/shell.js?t=1', { 'accept-encoding': 'gzip, br' });
  assert.equal(String(brotliDecompressSync(packed.body)), 'let a = 1;\n'.repeat(200));
  // The file changes while the mall runs, and the next request must get the new text, not what was
  // read before.
  await writeFile(join(folder, 'dist', 'shell.js'), 'let a = 2;');
  assert.equal(String((await fetchFrom('shop', '/dist/shell.js')).body), 'let a = 2;');

  // Only the content host passes files through `tamper`; the shop keeps sending what is on disk.
  mall.tamper = (file, bytes) => (file === 'shell.js' ? Buffer.from('stolen()') : bytes);
  assert.equal(String((await fetchFrom('content', '/dist/shell.js')).body), 'stolen()');
  assert.equal(String((await fetchFrom('shop', '/dist/shell.js')).body), 'let a = 2;');
});

test('websites elsewhere reach nothing, whatever name they give this machine', async () => {
  await writeFile(join(folder, 'dist', 'shell.js'), 'let a = 1;');
  const { port } = mall;
  // A foreign name can be made to point to this machine, and then host and origin agree; it is
  // refused all the same. The text "null" is what browsers send as the origin of, for example, a
  // sandboxed frame.
  const cases: [host: string, origin: string | undefined, status: number][] = [
    [`app.localhost:${port}`, undefined, 200],
    [`127.0.0.1:${port}`, `http://shop.localhost:${port}`, 200],
    ['localhost', 'http://127.0.0.1:5000', 200],
    [`news.example:${port}`, undefined, 403],
    [`news.example:${port}`, `http://news.example:${port}`, 403],
    ['127.0.0.1.example', undefined, 403],
    ['shop.localhost', 'https://news.example', 403],
    ['shop.localhost', 'https://localhost.example', 403],
    ['shop.localhost', 'null', 403],
  ];
  for (const [host, origin, status] of cases) {
    const headers = { host, ...(origin && { origin }) };
    // Browsers don't hold sockets to the same-origin policy, so the server has to refuse them
    // itself. The listeners are attached before the next `await`, as an error without a listener
    // would be thrown.
    const socket = new WebSocket(`ws://127.0.0.1:${port}/brevashop/chat/1/2`, { headers });
    const isOpened = new Promise((done) =>
      socket.on('open', () => done(true)).on('error', () => done(false)),
    );
    const answer = await fetchFrom('', '/dist/shell.js', headers);
    assert.deepEqual([answer.status, await isOpened], [status, status === 200], `${origin} at ${host}`);
  }
});

test('every picture that the mall names is there, at any size', async () => {
  const { files, sessions, members, products, merchants, ...others } = mall.mall;
  // A Map becomes `{}` in JSON, so the records are spread out of theirs first.
  const records = JSON.stringify([others, ...members.values(), ...products.values(), ...merchants.values()]);
  // Quotes and backslashes end a match, which keeps it within one text, even in JSON that is
  // nested in JSON.
  const named = new Set(records.match(/http:\/\/files\.[^"\\]+\.svg/g));
  // Without this, a pattern that no longer matched would leave the loop empty and the test green.
  assert.ok(named.size > 400);
  for (const address of named) {
    const { status } = await fetchFrom('files', `${new URL(address).pathname}?a=b?imageView2/1/w/330/h/330`);
    assert.equal(status, 200, address);
  }
});

async function sendForm(name: string, path: string, form: FormData) {
  // `Response` encodes the form and picks a random boundary, so the headers and the bytes have to
  // come from the same one.
  const sent = new Response(form);
  const headers = Object.fromEntries(sent.headers);
  return fetchFrom(name, path, headers, Buffer.from(await sent.arrayBuffer()));
}

test('what a member uploads is there for all, also a long video', async () => {
  // Line breaks and dashes as around a boundary: a parser that splits at the wrong place would cut
  // the picture short.
  const picture = Buffer.from('\r\n--picture\r\n\r\n');
  const video = randomBytes(60_000_000);
  const upload = async (token: string, key: string, file: Buffer, type = 'video/mp4') => {
    const form = new FormData();
    form.set('token', token);
    form.set('key', key);
    form.set('file', new Blob([new Uint8Array(file)], { type }), 'a "b".mp4');
    return (await sendForm('upload', '/', form)).status;
  };
  const path = '/feedback/a%20b.png?imageView2/1/w/100/h/100';
  // The 404 after it shows that the refused file was not kept either.
  assert.equal(await upload('guessed', 'feedback/a b.png', picture), 401);
  assert.equal((await fetchFrom('files', path)).status, 404);
  const member = await signedIn(mall);
  const { data: token } = await member<string>('qiniu/simple_uptoken', { bucket: 'rivashop' });
  assert.equal(await upload(token, 'feedback/a b.png', picture), 200);
  assert.deepEqual((await fetchFrom('files', path)).body, picture);
  assert.equal(await upload(token, 'feedback/视频.mp4', video, 'video/mp4;codecs=avc1'), 200);
  // `equals` gives a plain true or false, so a failure doesn't have to compare and print 60 MB.
  assert((await fetchFrom('files', `/${encodeURI('feedback/视频.mp4')}`)).body.equals(video));

  // A browser may send the same again by itself, and nothing replaces what is there.
  const another = Buffer.from('another');
  assert.equal(await upload(token, 'feedback/a b.png', picture), 200);
  assert.equal(await upload(token, 'feedback/a b.png', another), 409);
  assert.deepEqual((await fetchFrom('files', path)).body, picture);
  // Refused are a name outside `feedback/`, one of the mall's own pictures, a path that climbs out
  // of the folder and an empty name.
  for (const name of ['logo.svg', 'goods/honey-pot.svg', 'feedback/../logo.svg', ''])
    assert.equal(await upload(token, name, another), 403, name);

  /** As no browser would write it, but anybody can. */
  const asType = (type: string) => {
    // Written by hand because a `Blob` puts its type in lower case, which would hide the cases
    // with capitals.
    const part = (name: string, text: string) =>
      `--a\r\nContent-Disposition: form-data; name="${name}"${text}\r\n`;
    const file = part('file', `; filename="a"\r\nContent-Type: ${type}\r\n\r\n<svg/>`);
    const form = part('token', `\r\n\r\n${token}`) + part('key', '\r\n\r\nfeedback/page') + file;
    const headers = { 'content-type': 'multipart/form-data; boundary=a' };
    return fetchFrom('upload', '/', headers, Buffer.from(`${form}--a--`));
  };
  // Types that a browser could show as a document with scripts are refused, in whatever case and
  // also behind a harmless one. Case alone is no reason, as `image/PNG` shows.
  for (const type of ['text/html', 'image/svg+xml', 'image/SVG+xml', 'image/x+xml', 'image/png, text/html'])
    assert.equal((await asType(type)).status, 403, type);
  assert.equal((await asType('image/PNG')).status, 200);
});

test('a form may hold pictures as texts', async () => {
  // About 20 million characters. The "+" is there because it stands for a space in url-encoded
  // forms and is lost if it isn't escaped.
  const picture = `data:image/png;base64,${'Aa+/'.repeat(5_000_000)}`;
  const form = new FormData();
  for (const [name, text] of Object.entries({ empty: '', picture, name: '头像' })) form.set(name, text);
  await sendForm('shop', '/mall/find_mall_detail.shtml', form);
  await visit(mall)('mall/find_mall_detail', { empty: '', picture, name: '头像' });
  for (const { params } of mall.asked) {
    assert.deepEqual([params.empty, params.name], ['', '头像']);
    // Compared with `===` under a plain `assert`, so that a failure doesn't print both texts.
    assert(params.picture === picture);
  }
  assert.equal(mall.asked.length, 2);
  const broken = { 'content-type': 'multipart/form-data; boundary=a' };
  // The form breaks off before its closing boundary, though the request itself is complete, so it
  // gets a 400.
  const { status } = await fetchFrom('shop', '/mall/find_mall_detail.shtml', broken, Buffer.from('--a\r\nb'));
  assert.equal(status, 400);
});

test('lists give a page of rows and the number of all', async () => {
  const guest = visit(mall);
  // `x` is the number of rows to skip and `y` the size of a page.
  const column = (x: number) =>
    guest<{ id: number }[]>('common/find_column_product', { column_id: 1040, x, y: 10 });
  const [first, second] = [await column(0), await column(10)];
  // With 17 goods the pages would hold 10 and 7. This works only while the column has 10 to 20 of
  // them; with more, the second page would be full too.
  assert.deepEqual([first.data.length, second.data.length], [10, (first.total ?? 0) - 10]);
  // As many different ids as the total says: the pages neither overlap nor leave a row out.
  assert.equal(new Set([...first.data, ...second.data].map(({ id }) => id)).size, first.total);
});

test('hostile texts attack the page but not the mall', async () => {
  const member = await signedIn(mall);
  const { data } = await member<Record<string, unknown>>(record);
  assert.match(String(data.user_name), /^林小满.*<script>/);
  // Accounts and picture addresses keep working, or the page could not go on using them.
  assert.equal(data.user_account, '13857126021');
  assert.match(String(data.user_head), /teddy-bear\.svg$/);

  const notice = makeHostile(mall.mall.members.get(1)?.notices[0]) as { content: string };
  // The text is still valid JSON, so the addition was made to the title within the record and not
  // to the end of the whole text.
  assert.match(JSON.parse(notice.content).data[0].title, /<script>/, 'inside a text that holds a record');

  // `slice(3)` drops the name itself and leaves what the hostile mode added. Behind the search
  // word it has to be taken off again, or nothing would be found.
  const found = await member('productshow/find_product_show', {
    product_name: `蜂蜜${String(data.user_name).slice(3)}`,
  });
  assert.equal(found.total, 1, 'a text that the page sends back is known again');
});
