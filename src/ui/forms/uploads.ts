import { type Signal, signal } from '@preact/signals';
import {
  ask,
  bucket,
  ignoreRefusal,
  mydomain,
  noAnswer,
  Refusal,
  randomString,
  toast,
  vendorUrlFragments,
} from 'shell';

/** A picture or video that the member has chosen, on its way to the object store. */
export interface Upload {
  /** None where it has been in the store since earlier. */
  readonly file?: File;
  /** Shows it on this page. */
  readonly preview: string;
  readonly state: Signal<'waiting' | 'sending' | 'sent' | 'failed'>;
  /** How much of it is there, from 0 to 1. */
  readonly progress: Signal<number>;
}

/** A file while its form waits for the member to be back, with its address where the object store has it already. */
export interface KeptUpload {
  file?: File;
  address?: string;
}

export interface Uploads {
  readonly kind: 'picture' | 'video';
  /** How many there may be. */
  readonly limit: number;
  /** What a file chooser offers, as types of files. */
  readonly formats: string;
  /** In the order in which they were chosen. */
  readonly list: Signal<Upload[]>;
  /** Begins with what the store has already, by its addresses, where something is changed that was sent before. */
  take(addresses: readonly string[]): void;
  /** Takes what has been chosen in a file chooser, all or, where it is too much, nothing. */
  add(files: readonly File[]): Promise<void>;
  remove(upload: Upload): void;
  /** Sends one that has failed again. */
  repeat(upload: Upload): void;
  /**
   * Resolves with the addresses of all files, in their order, once the object store has them. Rejects with a `Refusal`
   * when one of them cannot be sent.
   */
  addresses(): Promise<string[]>;
  /** For `keepUnsent`: all files as they can be kept, and their way back. */
  kept(): Promise<KeptUpload[]>;
  giveBack(files: KeptUpload[]): void;
}

export const kindNames = { picture: '图片', video: '视频' };

const tooMany = {
  picture: (limit: number) => `图片不能超过${'零一二三四五六七八九'.charAt(limit)}张`,
  video: () => '视频只能上传一个',
};

/**
 * The pictures, or the videos, that go with something the member sends. Draw them with `PictureStrip`; the form awaits
 * `addresses()` before it is sent.
 *
 *     const pictures = uploads({ limit: 4, folder: 'feedback/' });
 *     const submit = oneAtATime(async () => {
 *       await send('…', { image: (await pictures.addresses()).join() });
 *     });
 */
export function uploads({
  kind = 'picture',
  limit,
  folder,
  formats = `${kind === 'video' ? 'video' : 'image'}/*`,
  begins = 'chosen',
  seconds = Number.POSITIVE_INFINITY,
}: {
  kind?: Uploads['kind'];
  limit: number;
  /** What their names in the object store begin with, up to a "/". Without it the store names them. */
  folder?: string;
  formats?: string;
  /** When a file is sent: as soon as it is chosen, so that nobody waits for it later, or not before the form is. */
  begins?: 'chosen' | 'submitted';
  /** How long a video may be. */
  seconds?: number;
}): Uploads {
  const list: Uploads['list'] = signal([]);
  const running = new Map<Upload, { work: Promise<string>; stop: AbortController }>();

  function begin(upload: Upload): Promise<string> {
    const present = running.get(upload);
    if (present) return present.work;
    const stop = new AbortController();
    const work = carry(upload, stop.signal);
    running.set(upload, { work, stop });
    return work;
  }

  async function carry(upload: Upload, stop: AbortSignal): Promise<string> {
    const { file } = upload;
    // What was in the store from the start has its address and never comes here.
    if (!file) throw noAnswer();
    upload.progress.value = 0;
    upload.state.value = 'sending';
    try {
      const name = folder === undefined ? undefined : folder + randomString(12) + endingOf(file.name);
      const address = await storeFile(file, name, upload.progress, stop);
      upload.state.value = 'sent';
      return address;
    } catch (reason) {
      running.delete(upload);
      upload.state.value = 'failed';
      throw reason;
    }
  }

  /** One that the store has, under this address. */
  function kept(address: string, file?: File): Upload {
    const upload = file ? chosen(file) : { ...blank(), preview: address };
    upload.state.value = 'sent';
    running.set(upload, { work: Promise.resolve(address), stop: new AbortController() });
    return upload;
  }

  const inBackground = (upload: Upload) => begin(upload).catch(ignoreRefusal);

  return {
    kind,
    limit,
    formats,
    list,
    take(addresses) {
      list.value = addresses.map((address) => kept(address));
    },
    async add(files) {
      const isTooMuch = () => list.value.length + files.length > limit;
      if (isTooMuch()) return toast(tooMany[kind](limit), 1500);
      const added = files.map(chosen);
      const lengths =
        kind === 'video' ? await Promise.all(added.map(({ preview }) => lengthOf(preview))) : [];
      if (lengths.some((length) => !length)) return toast('视频无法读取，请换一个', 1500);
      if (lengths.some((length) => Math.floor(length) > seconds))
        return toast(`视频时长不能超过${seconds}s`, 1500);
      // Others may have been chosen while the videos were looked at.
      if (isTooMuch()) return toast(tooMany[kind](limit), 1500);
      list.value = [...list.value, ...added];
      if (begins === 'chosen') added.forEach(inBackground);
    },
    remove(upload) {
      list.value = list.value.filter((other) => other !== upload);
      running.get(upload)?.stop.abort();
      URL.revokeObjectURL(upload.preview);
    },
    repeat: inBackground,
    async addresses() {
      const isHere = (upload: Upload) => list.value.includes(upload);
      const sent = new Map<Upload, string>();
      // More may be chosen, and some taken back, in the meantime.
      for (let open = list.value; open.length; open = list.value.filter((upload) => !sent.has(upload))) {
        const results = await Promise.allSettled(open.map(begin));
        for (const [place, upload] of open.entries()) {
          const result = results[place];
          if (result?.status === 'fulfilled') sent.set(upload, result.value);
          else if (isHere(upload)) throw failureOf(result?.reason, kindNames[kind]);
        }
      }
      return list.value.map((upload) => sent.get(upload) ?? '');
    },
    kept: () =>
      Promise.all(
        list.value.map(async (upload) => {
          const isSent = upload.state.value === 'sent';
          return { file: upload.file, address: isSent ? await running.get(upload)?.work : undefined };
        }),
      ),
    giveBack(files) {
      const back = files.flatMap(({ file, address }) => {
        if (address) return [kept(address, file)];
        return file ? [chosen(file)] : [];
      });
      // What was in the store from the start is among them, unless the member has taken it out.
      list.value = [...back, ...list.value.filter(({ file }) => file)];
      if (begins === 'chosen') back.forEach(inBackground);
    },
  };
}

const blank = (): Pick<Upload, 'state' | 'progress'> => ({ state: signal('waiting'), progress: signal(0) });
const chosen = (file: File): Upload => ({ ...blank(), file, preview: URL.createObjectURL(file) });

/** What the mall refuses it says itself. */
function failureOf(reason: unknown, name: string): unknown {
  const isUntold = reason instanceof Refusal && !reason.status;
  return isUntold ? new Refusal('failed', `有${name}没有上传成功，请重试或删除`) : reason;
}

/**
 * The end of a file's name, from its first dot on, as it goes into the file's address. Addresses are kept in lists with
 * commas between them, and nothing in a name may end an address early.
 */
function endingOf(name: string): string {
  const dot = name.indexOf('.');
  return name.slice(Math.max(dot, 0)).replace(/[^\p{L}\p{N}._-]/gu, '');
}

/** The length of a video in seconds; 0 when this phone cannot read it. */
function lengthOf(preview: string): Promise<number> {
  return new Promise((resolve) => {
    const player = document.createElement('video');
    player.preload = 'metadata';
    player.onloadedmetadata = () => resolve(player.duration);
    player.onerror = () => resolve(0);
    setTimeout(() => resolve(0), 3000);
    player.src = preview;
  });
}

/** Puts a file into the object store, under a name or one that the store gives it. Resolves with its address. */
async function storeFile(
  file: File,
  name: string | undefined,
  progress: Signal<number>,
  stop: AbortSignal,
): Promise<string> {
  const form = new FormData();
  form.append('file', file);
  form.append('token', await uploadToken());
  if (name !== undefined) form.append('key', name);
  return store('', form, {}, progress, stop);
}

/** Puts a picture that the page has drawn itself into the object store, which names it. Resolves with its address. */
export async function storePicture(base64: string): Promise<string> {
  const headers = {
    'Content-Type': 'application/octet-stream',
    Authorization: `UpToken ${await uploadToken()}`,
  };
  return store('putb64/-1', base64, headers);
}

let asking: Promise<string> | undefined;

/** Without a token the object store takes nothing. Files that set out together share one. */
async function uploadToken(): Promise<string> {
  asking ??= ask<string>('qiniu/simple_uptoken', { bucket }).finally(() => {
    asking = undefined;
  });
  const token = await asking;
  if (!token) throw noAnswer();
  return token;
}

/** How long nothing may move before it counts as failed, in ms. */
const patience = 30_000;

/** Only this kind of request tells how much has been sent. Nothing of the session goes with it. */
function store(
  path: string,
  body: FormData | string,
  headers: Record<string, string>,
  progress?: Signal<number>,
  stop?: AbortSignal,
): Promise<string> {
  return new Promise((resolve, reject) => {
    if (stop?.aborted) return reject(noAnswer());
    const request = new XMLHttpRequest();
    const end = () => request.abort();
    let silence = setTimeout(end, patience);
    request.upload.onprogress = ({ loaded, total }) => {
      clearTimeout(silence);
      silence = setTimeout(end, patience);
      if (progress) progress.value = loaded / (total || 1);
    };
    request.onloadend = () => {
      clearTimeout(silence);
      const key = request.status === 200 && (request.response as { key?: string } | null)?.key;
      if (key) resolve(`${mydomain}/${key}`);
      else reject(noAnswer());
    };
    stop?.addEventListener('abort', end);
    request.open('POST', `${new URL(mydomain).protocol}//${vendorUrlFragments[0]}/${path}`);
    request.responseType = 'json';
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.send(body);
  });
}
