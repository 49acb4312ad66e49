/** Whether the mall has signed these bytes. The public key and the signature are texts in base64. */
export async function isSigned(key: string, signature: string, content: BufferSource): Promise<boolean> {
  const bytes = (base64: string) => Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));
  const kind = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' };
  const known = await crypto.subtle.importKey('spki', bytes(key), kind, false, ['verify']);
  return crypto.subtle.verify(kind, known, bytes(signature), content);
}

/** A signature in base64. An archive of the package ends with that of all the bytes before it. */
export const signatureLength = 88;

export async function isSignedArchive(key: string, archive: ArrayBuffer): Promise<boolean> {
  const end = Math.max(0, archive.byteLength - signatureLength);
  const signature = String.fromCharCode(...new Uint8Array(archive, end));
  // What stands at the end of any other file is no signature, and may not even be base64.
  return isSigned(key, signature, new Uint8Array(archive, 0, end)).catch(() => false);
}
