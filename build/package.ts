/*
 * Builds one edition of a tenant, writes it as a signed zip beside the output folder, and reports
 * the compressed sizes. The map of files that the build returns feeds both the archive and the
 * report. The key is read only after the build, and a failure in any of these steps ends in one
 * explained message.
 */
import { writeFile } from 'node:fs/promises';
import { basename, relative, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { gzipSync } from 'node:zlib';
import { sharedStyleFile, shellFile } from '../src/shell/loader/loader';
import { archiveOf } from './archive';
import { build, explain } from './build';
import { isMadeHere, nameOf, signingKey } from './signing';

const { values } = parseArgs({
  options: {
    tenant: { type: 'string', default: 'rivashop' },
    edition: { type: 'string', default: '1' },
    out: { type: 'string' },
  },
});
const { tenant, edition } = values;
const out = resolve(values.out ?? `dist/${tenant}-${edition}`);

const warning = `
!!  THIS KEY IS FOR DEVELOPMENT: \`npm start\` has made it on this machine.
!!  Don't release what it has signed. Apps with your own key won't take it, and apps that are built with
!!  this one take newer code from this machine only. Name the file of your own key in SIGNING_KEY.
`;

try {
  const files = await build({ tenant, edition: Number(edition), local: false, minify: true, out });
  const key = await signingKey();
  await writeFile(`${out}.zip`, archiveOf(files, key));
  // Counts 1000 bytes to a KB: 12345 compressed bytes become "  12.3 KB". A path that the build
  // did not return shows as 0.0.
  const size = (path: string) =>
    `${(gzipSync(files.get(path) ?? '').length / 1000).toFixed(1).padStart(6)} KB  ${path}`;
  const largest = [...files.keys()]
    .filter((path) => path.endsWith('.js') && path !== shellFile)
    .sort((a, b) => gzipSync(files.get(b) ?? '').length - gzipSync(files.get(a) ?? '').length)
    .slice(0, 5);
  console.log(
    `${relative('', out) || out}: ${tenant}, edition ${edition}, ${files.size} files, and ${basename(out)}.zip for the app. Compressed:`,
  );
  for (const path of [shellFile, sharedStyleFile, ...largest]) console.log(size(path));
  console.log(`Signed with the key ${nameOf(key)}.`);
  // Compares the key itself, so the warning also comes when SIGNING_KEY names the file of the key
  // made here.
  if (await isMadeHere(key)) console.warn(warning);
} catch (failure) {
  console.error(await explain(failure));
  process.exitCode = 1;
}
