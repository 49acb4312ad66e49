import { createHash } from 'node:crypto';
import { dirname, extname } from 'node:path';

/** The digests by which pages name their scripts and styles, by path. */
export function digestsOf(
  files: Iterable<readonly [path: string, contents: Uint8Array]>,
): Map<string, string> {
  const parts = [...files].filter(([path]) => /\.(js|css)$/.test(path));
  return new Map(
    parts.map(([path, bytes]) => [path, createHash('sha256').update(bytes).digest('base64url')]),
  );
}

/** The same files under their digests, in the same folders, from where they find what they refer to. */
export function underDigests(
  files: Map<string, Uint8Array>,
  digests: Map<string, string>,
): [path: string, contents: Uint8Array][] {
  return [...digests].map(([path, digest]) => [
    `${dirname(path)}/${digest}${extname(path)}`,
    files.get(path) ?? new Uint8Array(),
  ]);
}
