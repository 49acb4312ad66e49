import {
  createHash,
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  type KeyObject,
  sign as signBytes,
} from 'node:crypto';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, resolve } from 'node:path';

const ownKey = resolve(import.meta.dirname, '../.local/signing-key.pem');

/**
 * The key that signs the code which pages inside the app take from the content origin. A released app only takes
 * code signed by the key that it was built with, so an operator keeps one and names it in SIGNING_KEY.
 */
export async function signingKey(): Promise<KeyObject> {
  const chosen = process.env.SIGNING_KEY;
  if (chosen) return createPrivateKey(await readFile(chosen));
  const pem = await readFile(ownKey).catch(makeKey);
  return createPrivateKey(pem);
}

async function makeKey(): Promise<string> {
  const { privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const pem = privateKey.export({ type: 'pkcs8', format: 'pem' }).toString();
  await mkdir(dirname(ownKey), { recursive: true });
  await writeFile(ownKey, pem, { mode: 0o600, flag: 'wx' });
  console.log(`Made ${ownKey}, which signs the code that the app may load from the shop's site.`);
  console.log('To release an app, keep one such key safe and name its file in SIGNING_KEY.');
  return pem;
}

export function publicKey(key: KeyObject): string {
  return createPublicKey(key).export({ type: 'spki', format: 'der' }).toString('base64');
}

/** What tells this key from another. OpenSSL says the same of the public key in its DER form. */
export const nameOf = (key: KeyObject) =>
  createHash('sha256').update(publicKey(key), 'base64').digest('hex').slice(0, 16);

/** Whether the key is the one that a build has made here, of which nobody keeps a copy. */
export async function isMadeHere(key: KeyObject): Promise<boolean> {
  const own = await readFile(ownKey).catch(() => undefined);
  return Boolean(own) && createPrivateKey(own ?? '').equals(key);
}

/** In the form that browsers verify. */
export function sign(content: string | Uint8Array, key: KeyObject): string {
  return signBytes('sha256', Buffer.from(content), { key, dsaEncoding: 'ieee-p1363' }).toString('base64');
}
