/*
 * Pins the exact addresses built from one stream key for the room's socket, the phone's stream and
 * the browsers' playlist.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { hlsAddress, roomAddress, rtmpAddress, streamKey } from './addresses';

test('where a broadcast is found', () => {
  const key = streamKey('rivashop', 57);
  assert.equal(key, 'rivashopliveBookId57');
  const room = { userId: 1, liveId: 9, key };
  assert.equal(roomAddress('wss://api.a.example/mall/', room), `wss://api.a.example/mall/live/1/9/${key}`);
  // The port 5000 gives way to 1935 here, whereas the playlist address below keeps it.
  assert.equal(rtmpAddress('live.localhost:5000', key), `rtmp://live.localhost:1935/hls/${key}`);
  assert.equal(hlsAddress('https:', 'live.a.example', key), `https://live.a.example/hls/${key}.m3u8`);
  assert.equal(hlsAddress('http:', 'live.localhost:5000', key), `http://live.localhost:5000/hls/${key}.m3u8`);
});
