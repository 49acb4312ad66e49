import type { IncomingMessage, Server } from 'node:http';
import { setTimeout as pause } from 'node:timers/promises';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';
import { Refusal } from './answer';
import { decodePath } from './fields';
import { makeHostile, withoutAttack } from './hostile';
import { type Mall, type Member, partOf } from './mall';
import { isOnThisMachine } from './on-this-machine';
import type { Mishap } from './server';

/** A member who has opened a socket. */
export interface Caller {
  mall: Mall;
  member: Member;
  /** What the socket's address names behind its kind: "13857126021" and "kf0002" of `chat/13857126021/kf0002`. */
  path: string[];
}

/** What a page sends. Its mark is the same when it comes again, after the connection has broken. */
export type Message = Record<string, unknown> & { idempotency_key?: string };

/**
 * Serves the sockets of one kind. Every file in `mall/answers/` may export a table of them as `sockets`, by the first
 * part of their address: `export const sockets: Sockets = { chat: { enter, hear } }`. One that is `'open'` sends every
 * text to all who listen, and asks nobody who he is.
 */
export type Sockets = Record<string, Service | 'open'>;

interface Service {
  /** The room in which the caller listens from now on. Who may not is refused. */
  enter(caller: Caller): string;
  /** Tells the others in the caller's room, and whoever else has to know, and returns what he himself hears of it. */
  hear?(message: Message, caller: Caller): object;
}

interface Listener {
  caller: Caller;
  send(frame: object): void;
}

const rooms = partOf(() => new Map<string, Set<Listener>>());
/** What came of a message, by its sender and mark: one that comes again gets the same answer, and nobody else hears it. */
const answered = partOf(() => new Map<string, object>());

/** Sends something to everybody in a room, but not to the one whom it comes from. */
export function tell(mall: Mall, room: string, frame: object, from?: Caller): void {
  for (const { caller, send } of rooms(mall).get(room) ?? []) if (caller !== from) send(frame);
}

export const isAnybodyIn = (mall: Mall, room: string): boolean => Boolean(rooms(mall).get(room)?.size);

/** Why the mall closes a socket: pages tell by it whether to open it again. */
const closing = { sessionOver: 4401, refused: 4403 };

interface Surroundings {
  mall: Mall;
  services: Map<string, Sockets[string]>;
  hostile?: boolean;
  delay?: number;
  /** Notes a socket of a kind that the mall doesn't know. */
  miss(path: string): void;
  /** What is to happen to the next opening or message of a kind. */
  mishapOf(kind: string): Mishap | undefined;
}

export function serveSockets(server: Server, surroundings: Surroundings) {
  const { mall, services, hostile, delay, miss, mishapOf } = surroundings;
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 });
  const tokens = new Map<WebSocket, string>();
  server.on('upgrade', async (request, stream, head) => {
    stream.on('error', () => stream.destroy());
    if (!isOnThisMachine(request)) return stream.destroy();
    if (delay) await pause(Math.random() * delay);
    const [kind = '', ...path] = pathOf(request);
    const service = services.get(kind);
    if (!service) miss([kind, ...path].join('/'));
    if (!service || (await meets(mishapOf(kind)))) return stream.destroy();
    sockets.handleUpgrade(request, stream, head, (socket) => {
      if (service === 'open') gather(socket);
      else open(socket, service, kind, path, tokenOf(request));
    });
  });

  function open(socket: WebSocket, service: Service, kind: string, path: string[], token: string): void {
    const member = mall.members.get(mall.sessions.get(token) ?? 0);
    if (!member) return socket.close(closing.sessionOver);
    const caller: Caller = { mall, member, path };
    const send = (frame: object) => socket.send(JSON.stringify(hostile ? makeHostile(frame) : frame));
    const room = roomFor(caller, service);
    if (!room) return socket.close(closing.refused);
    const listener = { caller, send };
    const listeners = rooms(mall).get(room) ?? new Set();
    rooms(mall).set(room, listeners.add(listener));
    tokens.set(socket, token);
    socket.on('error', () => socket.terminate());
    socket.on('close', () => {
      listeners.delete(listener);
      tokens.delete(socket);
    });
    socket.on('message', async (data) => {
      closeEnded();
      const message = messageIn(data);
      if (!message || !tokens.has(socket) || !service.hear) return;
      const mishap = mishapOf(kind);
      if (await meets(mishap)) return socket.terminate();
      const key = message.idempotency_key && `${member.id} ${message.idempotency_key}`;
      const answer =
        answered(mall).get(key ?? '') ??
        service.hear(hostile ? { ...message, ...withoutAttack(textsOf(message)) } : message, caller);
      if (key) answered(mall).set(key, answer);
      if (mishap?.lose) socket.terminate();
      else send(answer);
    });
  }

  const gathered = new Set<WebSocket>();

  function gather(socket: WebSocket): void {
    gathered.add(socket);
    socket.on('error', () => socket.terminate());
    socket.on('close', () => gathered.delete(socket));
    socket.on('message', (data) => {
      for (const other of gathered) other.send(String(data));
    });
  }

  /** Closes the sockets whose members have signed out. */
  function closeEnded(): void {
    for (const [socket, token] of tokens) if (!mall.sessions.has(token)) end(socket);
  }

  function end(socket: WebSocket): void {
    tokens.delete(socket);
    socket.close(closing.sessionOver);
  }

  function close(): void {
    for (const socket of sockets.clients) socket.terminate();
  }

  return { closeEnded, close };
}

/** Lets it take its time; whether the connection breaks before the mall has done anything. */
async function meets(mishap?: Mishap): Promise<boolean> {
  if (mishap?.delay) await pause(mishap.delay);
  await mishap?.after?.catch(() => undefined);
  return Boolean(mishap?.drop);
}

function roomFor(caller: Caller, service: Service): string | undefined {
  try {
    return service.enter(caller);
  } catch (error) {
    if (error instanceof Refusal) return;
    throw error;
  }
}

const addressOf = ({ url = '/' }: IncomingMessage) => new URL(url, 'http://mall');
const tokenOf = (request: IncomingMessage) => addressOf(request).searchParams.get('token') ?? '';
const pathOf = (request: IncomingMessage) =>
  addressOf(request)
    .pathname.replace(/^\/(brevashop\/)?/, '')
    .split('/')
    .map(decodePath);

function messageIn(data: RawData): Message | undefined {
  try {
    const message = JSON.parse(String(data));
    return message && typeof message === 'object' ? message : undefined;
  } catch {
    return undefined;
  }
}

const textsOf = (message: Message): Record<string, string> =>
  Object.fromEntries(
    Object.entries(message).filter((field): field is [string, string] => typeof field[1] === 'string'),
  );
