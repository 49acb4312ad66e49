/** What the `manifest.json` of a package says of who may replace it: whose it is, and the public key of the mall. */
export interface Owner {
  id: string;
  key: string;
}

/** A package serves one tenant in one edition, though all of them may be signed with one key. */
export const packageId = (tenant: string, edition: number) => `${tenant}-${edition}`;

/** Whether the mall has signed these bytes. The public key and the signature are texts in base64. */
export async function isSigned(key: string, signature: string, content: BufferSource): Promise<boolean> {
  const bytes = (base64: string) => Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));
  const kind = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' };
  const known = await crypto.subtle.importKey('spki', bytes(key), kind, false, ['verify']);
  return crypto.subtle.verify(kind, known, bytes(signature), content);
}

/** A signature in base64. */
const signatureLength = 88;

/**
 * Whose an archive of the package is stands at the beginning of its comment, and so, as zip has it, behind the comment's
 * length. The signature of all the bytes up to there follows.
 */
export function archiveOwner(id: string): string {
  const length = id.length + signatureLength;
  return String.fromCharCode(length % 256, length >> 8) + id;
}

/** Whether the mall has signed this archive for the package with this manifest. */
export async function isSignedArchive(
  { id, key }: Owner,
  archive: Uint8Array<ArrayBuffer>,
): Promise<boolean> {
  const end = Math.max(0, archive.length - signatureLength);
  const owner = archiveOwner(id);
  const isOwn = String.fromCharCode(...archive.subarray(Math.max(0, end - owner.length), end)) === owner;
  const signature = String.fromCharCode(...archive.subarray(end));
  // What stands at the end of any other file is no signature, and may not even be base64.
  return isOwn && isSigned(key, signature, archive.subarray(0, end)).catch(() => false);
}
