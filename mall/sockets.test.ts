/*
 * Runs the mall's WebSockets over real connections: one mall serves all three tests, and three
 * members sign in first for the tokens that open the sockets. Each test opens sockets with
 * listen(), waits with until() for what they have heard or for a close code, and then compares.
 * Their order counts, because the second test deletes the stranger's session, so his token opens
 * nothing after it.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import WebSocket from 'ws';
import { until } from '../test/browser';
import { startMall } from './server';
import { visit } from './visit';

const mall = await startMall();
after(mall.close);

async function signIn(user_account: string): Promise<string> {
  const fields = { user_account, user_password: 'lumvia2027' };
  return (await visit(mall)<{ token: string }>('user_login', fields)).data.token;
}

/** Opens a socket and gathers what it hears, and why it was closed. */
function listen(path: string, token: string) {
  const socket = new WebSocket(`ws://127.0.0.1:${mall.port}/brevashop/${path}?token=${token}`);
  const heard: Record<string, unknown>[] = [];
  // The code stays 0 while the socket is open, so a test can wait for it to become truthy. It is
  // an object that the close handler changes, because a plain number would be copied when the
  // caller takes it out.
  const end = { code: 0 };
  socket.on('message', (data) => heard.push(JSON.parse(String(data))));
  socket.on('close', (code) => Object.assign(end, { code }));
  const say = (message: object) => socket.send(JSON.stringify(message));
  return { socket, heard, end, say };
}

/**
 * Promise.all keeps the order of the numbers, so each token lands under the right name.
 */
const [shopper = '', clerk = '', stranger = ''] = await Promise.all(
  ['13857126021', '13600010004', '13600010002'].map(signIn),
);

test('a message reaches both sides of a conversation once, also when it comes again', async () => {
  const [own, staff] = [listen('chat/13857126021/kf0002', shopper), listen('chat/kf0002/13857126021', clerk)];
  await until('both are there', () => [own, staff].every(({ socket }) => socket.readyState === 1));
  const message = { message: '在吗', isSelf: true, idempotency_key: 'a' };
  // The second sending has the key of the first and gets the stored answer, without the clerk
  // being told again. The third has the same text but a new key, so it counts as a message of its
  // own: three answers here, two there.
  own.say(message);
  own.say(message);
  own.say({ ...message, idempotency_key: 'b' });
  await until('three answers', () => own.heard.length === 3 && staff.heard.length === 2);
  assert.deepEqual(own.heard[0], message);
  const other = { message: '在吗', isSelf: 'false', ly: '13857126021' };
  assert.deepEqual(staff.heard, [
    { ...other, idempotency_key: 'a' },
    { ...other, idempotency_key: 'b' },
  ]);
  for (const { socket } of [own, staff]) socket.close();
});

test('a socket is open to its two sides only, and closes with the session', async () => {
  const refused = [
    listen('chat/13857126021/kf0002', stranger),
    listen('chat/kf0002/null', stranger),
    listen('chat/13600010002/13857126021', stranger),
  ];
  // A token without a session is turned away before the service is asked, hence 4401 and not the
  // 4403 of a member who may not enter.
  const guest = listen('chat/13857126021/kf0002', 'nobody');
  await until('all are closed', () => [...refused, guest].every(({ end }) => end.code));
  assert.deepEqual(
    refused.map(({ end }) => end.code),
    [4403, 4403, 4403],
  );
  assert.equal(guest.end.code, 4401);

  const ask = visit(mall, { useraccount: '13600010002', token: stranger });
  const sides = { from_user_account: '13857126021', to_user_account: 'kf0002', post_messages: '我是他' };
  for (const path of ['find_messages', 'add_messages', 'update_messages_read', 'find_group_messages'])
    assert.equal((await ask(`websocket/${path}`, sides)).status, '1', path);

  const own = listen('chat/13600010002/kf0002', stranger);
  await until('it is open', () => own.socket.readyState === 1);
  // Deleting the session leaves the socket open until closeEnded runs. This socket sends no
  // message that would set it off, so a request follows.
  mall.mall.sessions.delete(stranger);
  await visit(mall)('mall/find_mall_detail', {});
  await until('it is closed', () => own.end.code);
  assert.equal(own.end.code, 4401);
});

test('a room hears every message with its figures, and keeps what was said', async () => {
  const key = 'rivashopliveBookId2';
  const viewer = listen(`live/1/2/${key}`, shopper);
  const anchor = listen(`live/4/2/${key}`, clerk);
  const impostor = listen(`live/4/2/${key}`, shopper);
  await until('both are there', () => [viewer, anchor].every(({ socket }) => socket.readyState === 1));
  await until('the other is not', () => impostor.end.code);
  // The sender claims another name, but the room hears the one of his account. The empty message
  // after it still brings the figures to both, yet leaves no line in the history below.
  viewer.say({ username: '陈立秋(主播)', content: '好看', idempotency_key: 'c' });
  viewer.say({ username: '', content: '', idempotency_key: 'd' });
  await until('both have heard it', () => [viewer, anchor].every(({ heard }) => heard.length === 2));
  assert.deepEqual(anchor.heard, viewer.heard);
  assert.deepEqual(anchor.heard[0], {
    message: { username: '林小满', content: '好看', idempotency_key: 'c' },
    followCount: 1,
    checkCount: 1,
    liveLikeNumber: 1280,
    isLive: 0,
  });
  const history = await visit(mall)<{ records: object[] }>('liveBookMessage/iPage', { liveBookId: 2 });
  assert.deepEqual(history.data.records, [
    { type: 1, userName: '林小满', message: '好看', idempotency_key: 'c' },
  ]);
  const goods = await visit(mall)<{ total: number }>('phone/liveBookProduct/iPage', { liveBookId: 2 });
  assert.equal(goods.data.total, 4);
});
