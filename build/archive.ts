import type { KeyObject } from 'node:crypto';
import { zipSync } from 'fflate';
import { signatureLength } from '../src/shell/loader/signature';
import { sign } from './signing';

/**
 * The package as one zip archive, which an app that is older takes in place of its own pages. Its signature stands in
 * the archive's comment, the last bytes of the file.
 */
export function archiveOf(files: Map<string, Uint8Array>, key: KeyObject): Uint8Array {
  const archive = Buffer.from(zipSync(Object.fromEntries(files)));
  archive.writeUInt16LE(signatureLength, archive.length - 2);
  return Buffer.concat([archive, Buffer.from(sign(archive, key))]);
}
