import type { KeyObject } from 'node:crypto';
import { zipSync } from 'fflate';
import { archiveOwner } from '../src/shell/loader/signature';
import { sign } from './signing';

/**
 * The package as one zip archive, which an app that is older takes in place of its own pages. Whose it is and the
 * signature stand in the archive's comment, the last bytes of the file.
 */
export function archiveOf(files: Map<string, Uint8Array>, key: KeyObject): Uint8Array {
  const { id } = JSON.parse(Buffer.from(files.get('manifest.json') ?? []).toString());
  const archive = zipSync(Object.fromEntries(files));
  // The last two bytes are the length of the comment, with which the owner begins.
  const signed = Buffer.concat([archive.subarray(0, -2), Buffer.from(archiveOwner(id), 'latin1')]);
  return Buffer.concat([signed, Buffer.from(sign(signed, key))]);
}
