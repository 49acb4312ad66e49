/*
 * Starts one mall for both tests and speaks to it over HTTP. `ask` gets raw answers from the hosts
 * `live` and `files`, while `visit` calls the mall's own endpoints. The first test takes a second
 * broadcast from refused to accepted, so the order of its requests matters.
 */
import assert from 'node:assert/strict';
import { request } from 'node:http';
import { after, test } from 'node:test';
import { startMall } from './server';
import { visit } from './visit';

const mall = await startMall();
after(mall.close);

interface Answer {
  status?: number;
  type?: string;
  body: Buffer;
}

function ask(host: string, path: string, { method = 'GET', range = '', body = '' } = {}): Promise<Answer> {
  return new Promise((done, failed) => {
    const headers = { host: `${host}.localhost`, ...(range && { range }) };
    const asked = request({ port: mall.port, host: '127.0.0.1', path, method, headers }, async (answer) => {
      const parts: Buffer[] = [];
      for await (const part of answer) parts.push(part);
      done({ status: answer.statusCode, type: answer.headers['content-type'], body: Buffer.concat(parts) });
    });
    asked.on('error', failed).end(body);
  });
}

test('one broadcast is always on the air; another is taken once its anchor has begun', async () => {
  const list = await ask('live', '/hls/rivashopliveBookId1.m3u8');
  // Matches `liveBookId1/head.mp4` and pieces such as `liveBookId1/0.m4s`, which the list names
  // relative to `/hls/`.
  const files = String(list.body).match(/liveBookId1\/[\w.]+/g) ?? [];
  assert.equal(files.length, 7, 'what comes before all pieces, and six of them');
  for (const file of files) assert.equal((await ask('live', `/hls/${file}`)).status, 200, file);

  const key = '/hls/rivashopliveBookId2';
  const film = await ask('files', '/films/kitchen.mp4');
  const piece = { method: 'POST', body: film.body.toString('latin1') };
  assert.equal((await ask('live', key, piece)).status, 403);
  // The refused piece was not kept, so there is no list either.
  assert.equal((await ask('live', `${key}.m3u8`)).status, 404);
  const fields = { user_account: '13600010004', user_password: 'lumvia2027' };
  const { token } = (await visit(mall)<{ token: string }>('user_login', fields)).data;
  const anchor = visit(mall, { useraccount: '13600010004', token });
  // The piece that got 403 above is accepted once this record is saved.
  await anchor('phone/liveBroadcastRecord/save', { liveBookId: 2, type: 1 });
  assert.equal((await ask('live', key, piece)).status, 204);
});

test('a film has its size, and players find any part of it', async () => {
  const url = `${mall.mall.files}/films/kitchen.mp4?avinfo`;
  const { data } = await visit(mall)<string>('qiniu/avinfo', { url });
  assert.deepEqual(JSON.parse(data).streams, [{ width: 360, height: 640 }]);
  const whole = await ask('files', '/films/kitchen.mp4');
  const part = await ask('files', '/films/kitchen.mp4', { range: 'bytes=100-199' });
  assert.deepEqual([part.status, part.type], [206, 'video/mp4']);
  // A range includes its last byte and `subarray` leaves out its end, so 100-199 is the 100 bytes
  // before index 200.
  assert(part.body.equals(whole.body.subarray(100, 200)));
});
