import { baseUrl, bucket, phoneUser } from 'shell';
import { keepUnsent } from '../../ui/forms/unsent';
import { openSocket, type Socket } from '../../ui/socket';
import { roomAddress, streamKey } from './addresses';
import type { RoomFrame, RoomMessage } from './records';

interface Room {
  id: number | string;
  liveId: number | string;
}

/**
 * The page's place in the room of a broadcast. `getMessage` hears what everybody says there, the member's own words
 * included. `returned`: the connection was broken, and something may have happened meanwhile.
 */
export function roomSocket(
  { id, liveId }: Room,
  getMessage: (frame: RoomFrame) => void,
  returned: () => void,
) {
  let socket: Socket<RoomMessage> | undefined;

  /** Enters the room, once, and says something there. With `join` the others learn that the member has come. */
  function socketOpen(message?: RoomMessage, join = false): void {
    const member = phoneUser.value;
    if (!member) return;
    if (!socket) {
      const address = roomAddress(baseUrl, { userId: member.user_id, liveId, key: streamKey(bucket, id) });
      socket = openSocket<RoomMessage, RoomFrame>({
        address,
        hear: (frame) => frame.message && getMessage(frame),
        opened: (isAgain) => isAgain && returned(),
      });
      // What a member was saying when he had to sign in again goes out afterwards.
      keepUnsent({}, { secret: { waiting: socket.waiting }, of: 'room' });
    }
    if (message) socket.send(message);
    const isComing = socket.waiting.value.some(({ isjoin }) => isjoin);
    if (join && !isComing)
      socket.send({ username: member.user_name ?? '', content: '进入直播间', isjoin: 1 });
  }

  return {
    socketOpen,
    /** Says something; it goes out as soon as there is a connection. */
    sendMessage: (message: RoomMessage) => socketOpen(message),
    close(): void {
      socket?.close();
      socket = undefined;
    },
  };
}
