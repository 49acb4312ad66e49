import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { type BuildOptions as EsbuildOptions, build as esbuild } from 'esbuild';
import { type DocumentRow, screenForms, screens } from '../src/pages';
import { logicFile, type PageRow, sharedStyleFile, shellFile, styleFile } from '../src/shell/loader/loader';
import { integrityOf } from '../src/shell/loader/part';
import type { Content } from '../src/shell/loader/signed-list';
import type { Tenant } from '../src/tenants/tenant';
import type { BuildOptions } from './build';
import type { Logic } from './logics';

/** What the pages have to know of the package. */
export interface Contents {
  tenant: Tenant;
  rows: Record<string, DocumentRow>;
  logics: Logic[];
  /** The digests of the scripts and styles, by path. */
  parts: Map<string, string>;
  /** Null where no site has code for the package. */
  content: Content | null;
}

/** The document of every page: an empty container, and at the end of its head what fetches the rest. */
export async function buildDocuments(
  contents: Contents,
  options: BuildOptions,
): Promise<Map<string, Buffer>> {
  const { tenant, rows, logics, content } = contents;
  const rules = new Set(Object.values(rows).map(({ base }) => base));
  const bundle = async (file: string, define?: EsbuildOptions['define']) => {
    const { outputFiles } = await esbuild({
      absWorkingDir: loaderFolder,
      entryPoints: [file],
      bundle: true,
      write: false,
      format: 'iife',
      target: file.endsWith('.css') ? 'chrome64' : 'es2018',
      charset: 'utf8',
      minify: options.minify,
      logLevel: 'silent',
      loader: { '.svg': 'dataurl' },
      define,
    });
    return outputFiles[0]?.text.trim() ?? '';
  };
  const constants = {
    CONTENT: JSON.stringify(content),
    LOCAL: String(options.local),
  };
  const loaders = [...rules].map(async (base) => {
    const loader = await bundle('loader.inline.ts', { ...constants, 'PAGE.base': JSON.stringify(base) });
    return [base, loader] as const;
  });
  const { bucket, baseUrl, theme, editions } = tenant;
  const first = { bucket, baseUrl, theme, edition: options.edition, ...editions[options.edition] };
  /** What pages bring for their own heads: a script that asks the mall, and the style of what it draws meanwhile. */
  const firstParts = async (ending: 'first.ts' | 'first.css') => {
    const parts = logics.map(async ({ folder, logic, file }) => {
      const part = file.replace(/page\.tsx$/, ending);
      const text = existsSync(part) && (await bundle(part, { ...constants, FIRST: JSON.stringify(first) }));
      return [folder + logic, text || ''] as const;
    });
    return new Map(await Promise.all(parts));
  };
  const texts = {
    questions: await firstParts('first.ts'),
    styles: await firstParts('first.css'),
    loaders: new Map(await Promise.all(loaders)),
    linked: await bundle('loader.linked.ts'),
    style: await bundle('loader.css'),
  };
  const documents = Object.entries(rows).map(([name, { takesSession, outline, isBare, ...row }]) => {
    const head =
      row.cache === 'version'
        ? linkedHead(row, contents, texts.linked)
        : loadingHead(row, contents, texts.loaders);
    const question = texts.questions.get(row.folder + row.logic);
    const style = [texts.style, drawnAs(outline, tenant), texts.styles.get(row.folder + row.logic)];
    if (row.base === 'generic') style.push(screensDrawn(tenant));
    const text = documentWith(!isBare, [
      // Until the shell knows the mall's own title.
      `<title>${tenant.operator.mall}</title>`,
      `<meta name="description" content="${tenant.operator.mall}：${description}">`,
      takesSession && '<meta name="referrer" content="same-origin">',
      // On a developer's machine they are at the port that the page comes from.
      ...(options.local ? [] : [tenant.baseUrl, tenant.mydomain].map(preconnect)),
      options.script && script(options.script),
      question && script(question),
      `<style>${style.join('')}</style>`,
      ...head,
    ]);
    return [`${name}.html`, Buffer.from(text)] as const;
  });
  return new Map(documents);
}

const loaderFolder = resolve(import.meta.dirname, '../src/shell/loader');

/** What the outlines of a member's own pages stand on, and what takes its place in the colours of a theme. */
const leather = '#55402f';
const leathers = { molta: '#1d5643' };

/** The page's outlines, as its document has them from its first moment on. */
function drawnAs(outline: DocumentRow['outline'], { theme }: Tenant, selector = '.outlines'): string {
  // A moving picture fills the screen before anything else is there.
  if (outline === 'picture') return 'body{background:#1d120c}';
  const picture = readFileSync(resolve(loaderFolder, `../screen/outlines/${outline}.outline.svg`), 'utf8');
  const coloured = theme ? picture.replace(leather, leathers[theme]) : picture;
  const text = coloured.trim().replace(/"/g, "'").replace(/#/g, '%23');
  return `${selector}{background-image:url("data:image/svg+xml,${text}")}`;
}

/** The same for the screens of the generic page, whose loader notes on the document which of them it shows. */
function screensDrawn(tenant: Tenant): string {
  const forms = Object.entries(screenForms);
  const on = (element: string, isMeant: (form: (typeof screenForms)[string]) => boolean | undefined) =>
    forms.flatMap(([key, form]) => (isMeant(form) ? `[data-screen=${key}] ${element}` : [])).join();
  const outlines = new Set(forms.map(([, { outline }]) => outline));
  const drawn = [...outlines].map((one) =>
    drawnAs(
      one,
      tenant,
      on('.outlines', ({ outline }) => outline === one),
    ),
  );
  return `${drawn.join('')}${on('#header.blank', ({ isBare }) => isBare)}{display:none}`;
}

const description = '会员专享价好货，直播、视频带您逛，附近好店在身边';

/** Pictures come without credentials of their own, answers of the mall as from another site. */
const preconnect = (address: string, place: number) =>
  `<link rel="preconnect" href="${new URL(address).origin}"${place ? '' : ' crossorigin'}>`;

/** A part's address with its digest, from the page's own folder. */
const named = ({ folder }: PageRow, file: string, parts: Contents['parts']) =>
  `${folder && '../'}${file}?d=${parts.get(file)}`;

/** For pages that are kept by browsers until the next version. */
function linkedHead(row: PageRow, { parts }: Contents, begin: string): string[] {
  const styles = [sharedStyleFile, styleFile(row)].filter((file) => parts.has(file));
  const integrity = (file: string) => `integrity="${integrityOf(parts.get(file) ?? '')}"`;
  return [
    script(begin),
    ...styles.map((file) => `<link rel="stylesheet" href="${named(row, file, parts)}" ${integrity(file)}>`),
    ...[shellFile, logicFile(row)].map(
      (file) => `<script defer src="${named(row, file, parts)}" ${integrity(file)}></script>`,
    ),
  ];
}

function loadingHead(
  row: PageRow,
  { logics, parts }: Contents,
  loaders: Map<PageRow['base'], string>,
): string[] {
  const page: PageRow = { ...row, style: parts.has(styleFile(row)) ? row.style : '' };
  const own = [sharedStyleFile, styleFile(row), shellFile, logicFile(row)].filter((file) => parts.has(file));
  const constants = [
    `PAGE=${JSON.stringify(page)}`,
    `PARTS=${JSON.stringify(own.map((file) => named(row, file, parts)))}`,
  ];
  if (row.base === 'generic') {
    const shown = logics.filter(({ folder }) => !folder).map(({ logic }) => logic);
    const digests = shown.flatMap((logic) =>
      [logicFile({ ...row, logic }), styleFile({ ...row, style: logic })]
        .filter((file) => parts.has(file))
        .map((file) => [file, screens.includes(logic) ? parts.get(file) : '']),
    );
    constants.push(`SCREENS=${JSON.stringify(Object.fromEntries(digests))}`);
  }
  return [script(`{const ${constants.join(',')};${loaders.get(row.base)}}`)];
}

function documentWith(hasBar: boolean, head: (string | false | undefined)[]): string {
  return `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta http-equiv="Expires" content="0">
<meta http-equiv="Cache-Control" content="no-cache">
<meta name="viewport" content="width=device-width,initial-scale=1,minimum-scale=1,maximum-scale=1,user-scalable=no">
${head.filter(Boolean).join('\n')}
</head>
<body>${hasBar ? '\n<div id="header" class="blank"></div>' : ''}
<main id="page" class="loading outlines">正在加载</main>
</body>
</html>
`;
}

/** The script's own text may not end its element. */
const script = (text: string) => `<script>${text.replace(/<(?=\/script|!--)/gi, '\\x3C')}</script>`;
