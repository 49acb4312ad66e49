import { readdir } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { type Answers, type Question, Refusal, Reply } from './answer';
import { sendStream } from './answers/media/live';
import { createMall } from './create-mall';
import { recallTrade } from './data/trade';
import { readFields } from './fields';
import { makeHostile, withoutAttack } from './hostile';
import type { Mall, Member, Operator } from './mall';
import { objectStore } from './object-store';
import { isOnThisMachine } from './on-this-machine';
import { isOwnRepetition, once } from './once';
import { sendPackageFile } from './package-files';
import { relay } from './relay';
import { send } from './send';
import { weChatAccount } from './session';
import { type Sockets, serveSockets } from './sockets';

export interface Options {
  /** 0, or none, takes any free port. */
  port?: number;
  /** The folder with the built client, served under `/dist/`. */
  package?: string;
  /** The same for sites that have a client of their own, by the first part of their host. */
  sites?: Record<string, () => string | Promise<string>>;
  /** Whose mall it is. */
  operator?: Operator;
  /** Every text in every reply tries to break out of the page. */
  hostile?: boolean;
  /** How long the network takes at most, in ms. Every answer takes its own time, so that they overtake each other. */
  delay?: number;
  /** Answers requests for pages of the caller's own; resolves with whether it has. */
  pages?: (request: IncomingMessage, response: ServerResponse) => boolean | Promise<boolean>;
}

export interface Running {
  readonly port: number;
  /** The shop's origin for a browser, without a "/" at its end. Outside a browser use 127.0.0.1 and `port`. */
  readonly url: string;
  readonly mall: Mall;
  /** Every API request so far, in order. */
  readonly asked: Asked[];
  /** What the mall could not answer: unknown paths, and answers that failed with an error. */
  readonly unanswered: string[];
  /** Changes what content.localhost sends for a file of the package. */
  tamper?: (file: string, bytes: Buffer) => Buffer;
  /**
   * What happens to the next request of an endpoint, or to the next opening or message of a kind of sockets, such as
   * "chat". Without `how`, it is answered as usual again.
   */
  next(path: string, how?: Mishap): void;
  close(): Promise<void>;
}

export interface Asked {
  /** As in the answering tables: without ".shtml". */
  path: string;
  params: Record<string, string>;
  headers: IncomingMessage['headers'];
  time: number;
}

export interface Mishap {
  /** The `errMsg` of a refusal, and its status where "1" is not meant. */
  refuse?: string;
  status?: string;
  /** Milliseconds before anything happens. */
  delay?: number;
  /** Nothing happens before this is done. */
  after?: Promise<unknown>;
  /** The connection breaks before the mall has done anything. */
  drop?: true;
  /**
   * The mall does what it was asked for, then the connection breaks. With `refuse` the page hears that: it is what a
   * browser gets that sends the form again by itself, and is turned away as too quick.
   */
  lose?: true;
  /** Holds for every request of the endpoint until `next(path)`. */
  always?: true;
}

/** Hosts that are sites of the mall: their bare address leads to the home page. */
const sites = ['shop', 'health', 'e', 'agent', 'near'];

/** Those that show pages of the mall within their own: the phone and the mall's sites, those of other tenants too. */
const framing = ['app', 'wechat', 'browser', ...sites].map((site) => `http://${site}.localhost:*`).join(' ');

const crossOrigin = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Headers': 'useraccount, token, content-type, authorization',
  'Access-Control-Max-Age': '600',
};

export async function startMall(options: Options = {}): Promise<Running> {
  const { answers, services } = await findAnswers();
  const mishaps = new Map<string, Mishap>();
  // A request that comes just as its connection is given up finds nobody, which busy machines make of many.
  const server = createServer({ keepAliveTimeout: 120_000 }, (request, response) => {
    handle(request, response).catch((error) => {
      console.error(request.url, error);
      response.destroy();
    });
  });
  await new Promise<void>((listening, failed) => {
    server.once('error', failed).listen(options.port ?? 0, '127.0.0.1', listening);
  });
  const { port } = server.address() as AddressInfo;
  const mall = createMall(`http://files.localhost:${port}`, options.operator);
  recallTrade(mall);
  const store = objectStore(mall);
  const running: Running = {
    port,
    url: `http://shop.localhost:${port}`,
    mall,
    asked: [],
    unanswered: [],
    next(path, how) {
      if (how) mishaps.set(path, how);
      else mishaps.delete(path);
    },
    close() {
      const end = new Promise<void>((closed) => server.close(() => closed()));
      // After it has stopped listening: one that came in between would hold it open.
      server.closeAllConnections();
      sockets.close();
      return end;
    },
  };
  const { hostile, delay } = options;
  const miss = (path: string) => running.unanswered.push(path);
  const sockets = serveSockets(server, { mall, services, hostile, delay, miss, mishapOf });
  return running;

  function mishapOf(path: string): Mishap | undefined {
    const mishap = mishaps.get(path);
    if (!mishap?.always) mishaps.delete(path);
    return mishap;
  }

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (!isOnThisMachine(request)) return send(request, response, 403);
    if (options.delay) await pause(Math.random() * options.delay);
    const host = request.headers.host?.split(/[.:]/)[0] ?? '';
    const { pathname } = new URL(request.url ?? '/', 'http://mall');
    for (const [name, value] of Object.entries(crossOrigin)) response.setHeader(name, value);
    if (request.method === 'OPTIONS') return send(request, response, 204);

    if (host === 'relay') return relay(mall, request, response);
    if (host === 'live') return sendStream(mall, request, response);
    const endpoint = /^\/(?:brevashop\/)?(.+)\.shtml$/.exec(pathname)?.[1];
    if (endpoint) return answer(endpoint, request, response);
    if (host === 'files' || host === 'upload') return store(request, response);
    response.setHeader('Content-Security-Policy', `frame-ancestors 'self' ${framing}`);
    // A page elsewhere could load a script without asking for its text, and read it in its functions.
    if (pathname.endsWith('.js')) response.setHeader('Cross-Origin-Resource-Policy', 'same-origin');
    if (await options.pages?.(request, response)) return;
    if (pathname === '/' && ['localhost', ...sites].includes(host)) {
      return send(request, response, 302, { Location: '/dist/index.html' });
    }
    if (pathname === '/favicon.ico') {
      return send(request, response, 302, { Location: `${mall.files}/logo.svg` });
    }
    const folder = (await options.sites?.[host]?.()) ?? options.package;
    if (!folder || !pathname.startsWith('/dist/')) {
      // The operator's other sites, such as the office where merchants sign up, are none of the mall's.
      const text = Buffer.from('开发环境中没有这个页面');
      return send(request, response, 404, { 'Content-Type': 'text/plain; charset=utf-8' }, text);
    }
    const tamper = host === 'content' ? running.tamper : undefined;
    return sendPackageFile(folder, pathname.slice('/dist/'.length), request, response, tamper);
  }

  async function answer(path: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    const params = await readFields(request).catch(() => undefined);
    // A page that is left takes its request back, be it half sent or just arrived.
    if (!request.complete || (!params && request.socket.destroyed)) return;
    if (!params) {
      running.unanswered.push(`${path}: its form cannot be read`);
      return send(request, response, 400);
    }
    running.asked.push({ path, params, headers: request.headers, time: Date.now() });
    const mishap = mishapOf(path);
    if (mishap?.delay) await pause(mishap.delay);
    await mishap?.after?.catch(() => undefined);
    if (mishap?.drop) return void response.destroy();

    const result = await resultOf(path, params, request, mishap);
    sockets.closeEnded();
    if (mishap?.lose && mishap.refuse === undefined) return void response.destroy();
    if (result instanceof Response) {
      const body = Buffer.from(await result.arrayBuffer());
      return send(request, response, result.status, Object.fromEntries(result.headers), body);
    }
    const reply = options.hostile ? makeHostile(result.reply) : result.reply;
    const headers = { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' };
    return send(request, response, result.code, headers, Buffer.from(JSON.stringify(reply)));
  }

  async function resultOf(
    path: string,
    params: Record<string, string>,
    request: IncomingMessage,
    mishap?: Mishap,
  ) {
    const refused = (status: string, errMsg: string, code = 200) => ({
      code,
      reply: { status, errMsg, data: null },
    });
    if (mishap?.refuse !== undefined) {
      if (mishap.lose) await resultOf(path, params, request);
      return refused(mishap.status ?? '1', mishap.refuse);
    }
    const answering = answers.get(path);
    if (!answering) {
      running.unanswered.push(path);
      return refused('404', '接口不存在', 404);
    }
    try {
      const asked = question(mall, options.hostile ? withoutAttack(params) : params, request);
      let isNew = false;
      const data = await once(asked, () => {
        isNew = true;
        return answering(asked);
      });
      const isRepeated = !isNew && !isOwnRepetition(asked);
      if (data instanceof Response) return data;
      const { beside, data: own } = data instanceof Reply ? data : new Reply(data, {});
      return {
        code: 200,
        reply: { status: '0', errMsg: '', data: own ?? null, ...(isRepeated && { isRepeated }), ...beside },
      };
    } catch (error) {
      if (error instanceof Refusal) return refused(error.status, error.message);
      console.error(path, params, error);
      running.unanswered.push(`${path}: ${error}`);
      return refused('500', '系统繁忙，请稍后再试', 500);
    }
  }
}

function question(mall: Mall, params: Record<string, string>, { headers }: IncomingMessage): Question {
  const token = String(headers.token);
  const visitor = (): Member | undefined => {
    const member = mall.members.get(mall.sessions.get(token) ?? 0);
    // Whoever binds his phone gets another account. A page that hasn't heard the answer still names the one before.
    const accounts = member && [member.user_account, weChatAccount(member.id)];
    return accounts?.includes(String(headers.useraccount)) ? member : undefined;
  };
  const member = () => {
    const known = visitor();
    if (known) return known;
    throw new Refusal('-999', '验证错误!,请返回登录!');
  };
  return { mall, params, site: `http://${headers.host}`, token, member, visitor };
}

/** The answers to each room's questions lie in a folder of the room's name, and so does what serves its sockets. */
async function findAnswers() {
  const folder = new URL('./answers/', import.meta.url);
  const answers = new Map<string, Answers[string]>();
  const services = new Map<string, Sockets[string]>();
  for (const file of await readdir(folder, { recursive: true })) {
    if (!file.endsWith('.ts') || file.endsWith('.test.ts')) continue;
    const found: { answers: Answers; sockets?: Sockets } = await import(new URL(file, folder).href);
    addAll(answers, found.answers, file);
    addAll(services, found.sockets ?? {}, file);
  }
  return { answers, services };
}

function addAll<Way>(all: Map<string, Way>, own: Record<string, Way>, file: string): void {
  for (const [path, way] of Object.entries(own)) {
    if (all.has(path)) throw new Error(`${path} is answered in ${file} and in another file of mall/answers/`);
    all.set(path, way);
  }
}
