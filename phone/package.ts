import { readFile } from 'node:fs/promises';
import { resolve, sep } from 'node:path';
import { inflateRawSync } from 'node:zlib';
import { isSignedArchive, type Owner } from '../src/shell/loader/signature';

/** The package of pages on the phone: the folder that it came with, or a newer one that it has installed. */
export class Package {
  private installed?: Map<string, Buffer>;
  private next?: Map<string, Buffer>;

  constructor(private readonly folder: string) {}

  get isInstalled(): boolean {
    return Boolean(this.installed);
  }

  async read(path: string): Promise<Buffer | undefined> {
    if (this.installed) return this.installed.get(path);
    const root = resolve(this.folder);
    const file = resolve(root, path);
    if (!file.startsWith(root + sep) || path.includes('\0')) return;
    return readFile(file).catch(() => undefined);
  }

  /** Takes a zip archive that is signed for this very package. Its pages are there after the next `start`. */
  async install(archive: Buffer<ArrayBuffer>): Promise<void> {
    const present = manifestIn(await this.read('manifest.json'));
    if (!(await isSignedArchive(present, archive))) throw new Error(`It is not signed for ${present.id}`);
    const files = unzip(archive);
    const offered = manifestIn(files.get('manifest.json'));
    if (offered.version.code <= present.version.code) {
      throw new Error(`${offered.version.name} is not newer than the installed ${present.version.name}`);
    }
    this.next = files;
  }

  /** The app starts, with what has been installed since. */
  start(): void {
    this.installed = this.next ?? this.installed;
    this.next = undefined;
  }
}

interface Manifest extends Owner {
  version: { name: string; code: number };
}

function manifestIn(file: Buffer | undefined): Manifest {
  if (!file) throw new Error('The package has no manifest.json');
  const manifest = JSON.parse(file.toString());
  if (typeof manifest.version?.code !== 'number') throw new Error('The manifest has no version code');
  return manifest;
}

const signatures = { end: 0x06054b50, entry: 0x02014b50 };

/** The files of a zip archive, as its directory at the end lists them. */
function unzip(archive: Buffer): Map<string, Buffer> {
  const end = archive.lastIndexOf(Buffer.from(Uint32Array.of(signatures.end).buffer));
  if (end < 0) throw new Error('The file is no zip archive');
  const files = new Map<string, Buffer>();
  let entry = archive.readUInt32LE(end + 16);
  for (let left = archive.readUInt16LE(end + 10); left > 0; left -= 1) {
    if (archive.readUInt32LE(entry) !== signatures.entry) throw new Error('The archive is damaged');
    const [nameLength, extraLength, commentLength] = [28, 30, 32].map((at) =>
      archive.readUInt16LE(entry + at),
    );
    const name = archive.toString('utf8', entry + 46, entry + 46 + Number(nameLength));
    const header = archive.readUInt32LE(entry + 42);
    const start = header + 30 + archive.readUInt16LE(header + 26) + archive.readUInt16LE(header + 28);
    const bytes = archive.subarray(start, start + archive.readUInt32LE(entry + 20));
    const isStored = archive.readUInt16LE(entry + 10) === 0;
    if (!name.endsWith('/')) files.set(name, isStored ? bytes : inflateRawSync(bytes));
    entry += 46 + Number(nameLength) + Number(extraLength) + Number(commentLength);
  }
  return files;
}
