/*
 * Builds an Excel workbook in memory: the rows become the XML of one sheet, which is zipped
 * together with the fixed parts that lead a reader from the package to the workbook and on to the
 * sheet.
 */
import { zipSync } from 'fflate';

const declaration = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const office = 'http://schemas.openxmlformats.org';
/**
 * Each relationships part holds a single entry, so both can use rId1; the r:id of the sheet in the
 * workbook must match it.
 */
const relation = (type: string, target: string) =>
  `${declaration}<Relationships xmlns="${office}/package/2006/relationships"><Relationship Id="rId1" Type="${office}/officeDocument/2006/relationships/${type}" Target="${target}"/></Relationships>`;

const characters: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
/**
 * Tabs and line breaks stay. The second replacement goes over the text once, so the ampersands it
 * writes aren't escaped again: "a<b & c" becomes "a&lt;b &amp; c". Quotes are left alone, so the
 * result fits between tags but not in an attribute.
 */
const escaped = (text: string) =>
  text
    // biome-ignore lint/suspicious/noControlCharactersInRegex: What XML can't hold at all would spoil the whole file.
    .replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g, '')
    .replace(/[&<>]/g, (character) => characters[character] ?? '');

/** A workbook with one sheet, as Excel opens it. Every cell is a text, so that none of them is taken for a formula. */
export function spreadsheet(rows: readonly (readonly (string | number)[])[]): Buffer {
  const cell = (value: string | number) =>
    `<c t="inlineStr"><is><t xml:space="preserve">${escaped(String(value))}</t></is></c>`;
  // Rows and cells carry no references, so their order alone gives their place, and an empty cell
  // must still be passed as an empty text.
  const sheet = rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('');
  const main = `${office}/spreadsheetml/2006/main`;
  const type = 'application/vnd.openxmlformats-officedocument.spreadsheetml';
  const files = {
    '[Content_Types].xml': `${declaration}<Types xmlns="${office}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${type}.sheet.main+xml"/><Override PartName="/xl/worksheets/sheet1.xml" ContentType="${type}.worksheet+xml"/></Types>`,
    '_rels/.rels': relation('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': relation('worksheet', 'worksheets/sheet1.xml'),
    'xl/workbook.xml': `${declaration}<workbook xmlns="${main}" xmlns:r="${office}/officeDocument/2006/relationships"><sheets><sheet name="订单" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    'xl/worksheets/sheet1.xml': `${declaration}<worksheet xmlns="${main}"><sheetData>${sheet}</sheetData></worksheet>`,
  };
  const entries = Object.entries(files).map(([name, text]) => [name, Buffer.from(text)] as const);
  return Buffer.from(zipSync(Object.fromEntries(entries)));
}
