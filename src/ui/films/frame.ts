import { ask, type Fields } from 'shell';

/** The pictures of a film, in px, and its length in seconds. */
export interface Frame {
  width: number;
  height: number;
  duration?: number;
}

/** What the object store knows of a film, which comes as a text of its own form. It may know nothing. */
export async function findFrame(src: string, fields?: Fields): Promise<Frame | undefined> {
  try {
    const info = await ask<string>('qiniu/avinfo', { url: `${src}?avinfo`, ...fields });
    const { width, height, duration } = JSON.parse(info).streams[0];
    if (!(Number(width) && Number(height))) return;
    return { width: Number(width), height: Number(height), duration: Number(duration) || undefined };
  } catch {
    return;
  }
}

/** Upright films fill the screen. The others, and those of which nothing is known, keep their proportions. */
export const isUpright = (frame: Frame | undefined) => Boolean(frame && frame.width < frame.height);
