/// <reference types="node" />
import { crc32 } from 'node:zlib';

/** Returns a ZIP file without compression. */
const makeZip = (files: Record<string, string>): Buffer => {
  // `parts` holds each file's header and content, `entries` the records for the directory at the
  // end. `offset` is where the next file's header starts.
  const parts: Buffer[] = [];
  const entries: Buffer[] = [];
  let offset = 0;
  for (const [name, text] of Object.entries(files)) {
    const path = Buffer.from(name);
    const content = Buffer.from(text);
    // Version 2.0, the date 1 January 1980, checksum, sizes, length of the name.
    const fileHeader = Buffer.alloc(26);
    // Positions here count from after the four-byte signature, which is added later. That way the
    // same 26 bytes also fit into the directory record. Fields not written stay 0, including the
    // method, where 0 means stored without compression.
    fileHeader.writeUInt16LE(20, 0);
    fileHeader.writeUInt16LE(0x21, 8);
    fileHeader.writeUInt32LE(crc32(content), 10);
    // Both sizes are equal because nothing is compressed. They count bytes, not characters, hence
    // the buffers.
    fileHeader.writeUInt32LE(content.length, 14);
    fileHeader.writeUInt32LE(content.length, 18);
    fileHeader.writeUInt16LE(path.length, 22);
    parts.push(Buffer.from('PK\x03\x04', 'latin1'), fileHeader, path, content);
    const offsetField = Buffer.alloc(14);
    offsetField.writeUInt32LE(offset, 10);
    entries.push(Buffer.from('PK\x01\x02\x14\x00', 'latin1'), fileHeader, offsetField, path);
    // 30 is the signature's 4 bytes plus the header's 26. A first file with a 19-byte name and 100
    // bytes of content puts the next one at 149.
    offset += 30 + path.length + content.length;
  }
  const directory = Buffer.concat(entries);
  const zipEnd = Buffer.alloc(22);
  zipEnd.write('PK\x05\x06', 'latin1');
  // The number of entries stands twice: for this disk and for the whole archive.
  zipEnd.writeUInt16LE(Object.keys(files).length, 8);
  zipEnd.writeUInt16LE(Object.keys(files).length, 10);
  zipEnd.writeUInt32LE(directory.length, 12);
  zipEnd.writeUInt32LE(offset, 16);
  return Buffer.concat([...parts, directory, zipEnd]);
};

/**
 * Cells are written without a reference, so their place follows from their order. An empty cell in
 * the middle of a row needs an empty text.
 */
type Cell = string | number | { formula: string; value: number };

/**
 * The ampersand must go first, or the one in a new `&lt;` would be escaped again.
 */
const escapeXml = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;');

const cellXmlOf = (value: Cell): string => {
  if (typeof value === 'number') return `<c><v>${value}</v></c>`;
  if (typeof value === 'string') return `<c t="inlineStr"><is><t>${escapeXml(value)}</t></is></c>`;
  // The value is stored beside the formula, so a reader that does not calculate still has a number
  // to show.
  return `<c><f>${escapeXml(value.formula)}</f><v>${value.value}</v></c>`;
};

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const schema = 'http://schemas.openxmlformats.org';
const office = `${schema}/officeDocument/2006/relationships`;
/**
 * The id is "r1" in both relationship files, since ids count per file. The workbook's `r:id` has
 * to match it.
 */
const relationXmlFor = (type: string, target: string) =>
  `${head}<Relationships xmlns="${schema}/package/2006/relationships"><Relationship Id="r1" Type="${office}/${type}" Target="${target}"/></Relationships>`;
const content = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** Returns an XLSX workbook with one sheet. */
export const makeSpreadsheet = (rows: Cell[][]): Buffer =>
  makeZip({
    '[Content_Types].xml': `${head}<Types xmlns="${schema}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/book.xml" ContentType="${content}.sheet.main+xml"/><Override PartName="/sheet.xml" ContentType="${content}.worksheet+xml"/></Types>`,
    '_rels/.rels': relationXmlFor('officeDocument', 'book.xml'),
    'book.xml': `${head}<workbook xmlns="${schema}/spreadsheetml/2006/main" xmlns:r="${office}"><sheets><sheet name="Quote" sheetId="1" r:id="r1"/></sheets></workbook>`,
    '_rels/book.xml.rels': relationXmlFor('worksheet', 'sheet.xml'),
    'sheet.xml': `${head}<worksheet xmlns="${schema}/spreadsheetml/2006/main"><sheetData>${rows
      .map((row) => `<row>${row.map(cellXmlOf).join('')}</row>`)
      .join('')}</sheetData></worksheet>`,
  });
