/// <reference types="node" />
import { crc32 } from 'node:zlib';

/** Returns a ZIP file without compression. */
const pack = (files: Record<string, string>): Buffer => {
  const parts: Buffer[] = [];
  const entries: Buffer[] = [];
  let offset = 0;
  for (const [name, text] of Object.entries(files)) {
    const path = Buffer.from(name);
    const content = Buffer.from(text);
    const frame = Buffer.alloc(26);
    frame.writeUInt16LE(20, 0);
    frame.writeUInt16LE(0x21, 8);
    frame.writeUInt32LE(crc32(content), 10);
    frame.writeUInt32LE(content.length, 14);
    frame.writeUInt32LE(content.length, 18);
    frame.writeUInt16LE(path.length, 22);
    parts.push(Buffer.from('PK\x03\x04', 'latin1'), frame, path, content);
    const place = Buffer.alloc(14);
    place.writeUInt32LE(offset, 10);
    entries.push(Buffer.from('PK\x01\x02\x14\x00', 'latin1'), frame, place, path);
    offset += 30 + path.length + content.length;
  }
  const list = Buffer.concat(entries);
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06', 'latin1');
  end.writeUInt16LE(Object.keys(files).length, 8);
  end.writeUInt16LE(Object.keys(files).length, 10);
  end.writeUInt32LE(list.length, 12);
  end.writeUInt32LE(offset, 16);
  return Buffer.concat([...parts, list, end]);
};

type Cell = string | number | { formula: string; value: number };

const escaped = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;');

const cell = (value: Cell): string => {
  if (typeof value === 'number') return `<c><v>${value}</v></c>`;
  if (typeof value === 'string') return `<c t="inlineStr"><is><t>${escaped(value)}</t></is></c>`;
  return `<c><f>${escaped(value.formula)}</f><v>${value.value}</v></c>`;
};

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const schema = 'http://schemas.openxmlformats.org';
const office = `${schema}/officeDocument/2006/relationships`;
const relation = (type: string, target: string) =>
  `${head}<Relationships xmlns="${schema}/package/2006/relationships"><Relationship Id="r1" Type="${office}/${type}" Target="${target}"/></Relationships>`;
const content = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** Returns an XLSX workbook with one sheet. */
export const spreadsheet = (rows: Cell[][]): Buffer =>
  pack({
    '[Content_Types].xml': `${head}<Types xmlns="${schema}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/book.xml" ContentType="${content}.sheet.main+xml"/><Override PartName="/sheet.xml" ContentType="${content}.worksheet+xml"/></Types>`,
    '_rels/.rels': relation('officeDocument', 'book.xml'),
    'book.xml': `${head}<workbook xmlns="${schema}/spreadsheetml/2006/main" xmlns:r="${office}"><sheets><sheet name="Quote" sheetId="1" r:id="r1"/></sheets></workbook>`,
    '_rels/book.xml.rels': relation('worksheet', 'sheet.xml'),
    'sheet.xml': `${head}<worksheet xmlns="${schema}/spreadsheetml/2006/main"><sheetData>${rows
      .map((row) => `<row>${row.map(cell).join('')}</row>`)
      .join('')}</sheetData></worksheet>`,
  });
