import { computed, signal } from '@preact/signals';
import { bucket, type PhoneUser, phoneUser, socketUrl } from 'shell';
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
  const socket = signal<Socket<RoomMessage> | null>(null);

  /** Why the room doesn't hear the member, and what he has said meanwhile. */
  const unheard = computed(() => {
    const { trouble, waiting } = socket.value ?? {};
    if (!trouble?.value || !waiting) return null;
    return { trouble, said: waiting.value.filter(({ content, isjoin }) => content && !isjoin) };
  });

  function enter(member: PhoneUser): Socket<RoomMessage> {
    const address = roomAddress(socketUrl, { userId: member.user_id, liveId, key: streamKey(bucket, id) });
    const own = openSocket<RoomMessage, RoomFrame>({
      address,
      hear: (frame) => frame.message && getMessage(frame),
      opened: (isAgain) => isAgain && returned(),
    });
    // What a member was saying when he had to sign in again goes out afterwards.
    keepUnsent({}, { secret: { waiting: own.waiting }, of: 'room' });
    return own;
  }

  /** Enters the room, once, and says something there. With `join` the others learn that the member has come. */
  function socketOpen(message?: RoomMessage, join = false): void {
    const member = phoneUser.value;
    if (!member) return;
    const own = socket.value ?? enter(member);
    socket.value = own;
    if (message) own.send(message);
    const isComing = own.waiting.value.some(({ isjoin }) => isjoin);
    if (join && !isComing) own.send({ username: member.user_name ?? '', content: '进入直播间', isjoin: 1 });
  }

  return {
    socketOpen,
    unheard,
    /** Says something; it goes out as soon as there is a connection. */
    sendMessage: (message: RoomMessage) => socketOpen(message),
    close(): void {
      socket.value?.close();
      socket.value = null;
    },
  };
}
