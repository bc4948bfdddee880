/// <reference types="node" />
import { deflateSync, inflateSync } from 'node:zlib';

export type TextStyle = { size?: number; bold?: boolean; color?: string };

/** The widths of Helvetica's characters from the space on, in thousandths of the font size. */
const widths = [
  278, 278, 355, 556, 556, 889, 667, 191, 333, 333, 389, 584, 278, 333, 278, 278, 556, 556, 556, 556, 556, 556, 556,
  556, 556, 556, 278, 278, 584, 584, 584, 556, 1015, 667, 667, 722, 722, 667, 611, 778, 722, 278, 500, 667, 556, 833,
  722, 778, 667, 778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 278, 278, 278, 469, 556, 333, 556, 556, 500, 556,
  556, 278, 556, 556, 222, 222, 500, 222, 833, 556, 556, 556, 556, 333, 500, 278, 556, 500, 722, 500, 500, 500, 334,
  260, 334, 584,
];

/** Characters whose code in the font isn't that of Unicode. */
const movedSigns: Record<string, string> = {
  '…': '\x85',
  '‘': '\x91',
  '’': '\x92',
  '“': '\x93',
  '”': '\x94',
  '•': '\x95',
  '–': '\x96',
};

const toFontCodes = (text: string) => text.replace(/[…‘’“”•–]/g, (sign) => movedSigns[sign] ?? sign);
/** Splits a text into runs that Helvetica can show, and runs that need another font. */
const runsOf = (text: string) => toFontCodes(text).match(/[ -~\x85-\xff]+|[^ -~\x85-\xff]+/g) ?? [];
const isLatin = (run: string) => /^[ -~\x85-\xff]/.test(run);

export const widthOf = (text: string, { size = 10, bold }: TextStyle = {}): number => {
  const signWidthOf = (sign: string) =>
    isLatin(sign) ? (widths[sign.charCodeAt(0) - 32] ?? 556) * (bold ? 1.07 : 1) : 1000;
  return ([...toFontCodes(text)].reduce((sum, sign) => sum + signWidthOf(sign), 0) * size) / 1000;
};

/**
 * Splits a text into lines that fit the width. Chinese breaks anywhere, other words only if they are too long for a
 * line.
 */
export const linesOf = (text: string, width: number, style: TextStyle = {}): string[] =>
  text.split(/\r?\n/).flatMap((paragraph) => {
    const lines = [''];
    for (const part of paragraph.match(/[⺀-￿]|[^\s⺀-￿]+\s*|\s+/g) ?? []) {
      const pieces = widthOf(part.trimEnd(), style) > width ? [...part] : [part];
      for (const piece of pieces) {
        const line = lines.at(-1) ?? '';
        if (line && widthOf((line + piece).trimEnd(), style) > width) lines.push(piece);
        else lines[lines.length - 1] = line + piece;
      }
    }
    return lines.map((line) => line.trimEnd());
  });

type Picture = { width: number; height: number; fields: string; data: Buffer };

const readJpeg = (data: Buffer): Picture | undefined => {
  for (let index = 2; index + 9 < data.length; index += 2 + data.readUInt16BE(index + 2)) {
    const mark = data.readUInt8(index + 1);
    if (mark < 0xc0 || mark > 0xcf || [0xc4, 0xc8, 0xcc].includes(mark)) continue;
    const space = data.readUInt8(index + 9) === 1 ? 'DeviceGray' : 'DeviceRGB';
    const fields = `/ColorSpace/${space}/BitsPerComponent 8/Filter/DCTDecode`;
    return { height: data.readUInt16BE(index + 5), width: data.readUInt16BE(index + 7), fields, data };
  }
  return undefined;
};

/** Returns that neighbour of a point which is nearest to `left + above - corner`. PNG predicts points so. */
const nearestOf = (left: number, above: number, corner: number) => {
  const estimate = left + above - corner;
  const leftDistance = Math.abs(estimate - left);
  const aboveDistance = Math.abs(estimate - above);
  const cornerDistance = Math.abs(estimate - corner);
  if (leftDistance <= aboveDistance && leftDistance <= cornerDistance) return left;
  return aboveDistance <= cornerDistance ? above : corner;
};

/** Decodes the points of a PNG, whose rows hold only the differences from the neighbouring points. */
const decodePoints = (rows: Buffer, height: number, bytesPerRow: number, bytesPerPoint: number): Buffer => {
  const points = Buffer.alloc(height * bytesPerRow);
  for (let y = 0; y < height; y++) {
    // The first byte of a row says by which neighbours its points were predicted.
    const filter = rows[y * (bytesPerRow + 1)];
    for (let x = 0; x < bytesPerRow; x++) {
      const index = y * bytesPerRow + x;
      const left = x < bytesPerPoint ? 0 : (points[index - bytesPerPoint] ?? 0);
      const above = y ? (points[index - bytesPerRow] ?? 0) : 0;
      const corner = y && x >= bytesPerPoint ? (points[index - bytesPerRow - bytesPerPoint] ?? 0) : 0;
      const predictions = [0, left, above, (left + above) >> 1, nearestOf(left, above, corner)];
      const prediction = predictions[filter ?? 0] ?? 0;
      points[index] = (rows[y * (bytesPerRow + 1) + 1 + x] ?? 0) + prediction;
    }
  }
  return points;
};

/** Removes the transparency of points, the last of their `colors` bytes, by laying the picture on white. */
const layOnWhite = (points: Buffer, colors: number): Buffer => {
  const opaque = Buffer.alloc((points.length / colors) * (colors - 1));
  for (let i = 0; i < opaque.length; i++) {
    const point = Math.floor(i / (colors - 1)) * colors;
    const cover = (points[point + colors - 1] ?? 0) / 255;
    opaque[i] = 255 + ((points[point + (i % (colors - 1))] ?? 0) - 255) * cover;
  }
  return opaque;
};

/** Returns a PNG with the fields that a PDF needs, or undefined if PDF readers couldn't show it. */
const readPng = (data: Buffer): Picture | undefined => {
  const [width, height] = [data.readUInt32BE(16), data.readUInt32BE(20)];
  const [bits, colorType, isInterlaced] = [data.readUInt8(24), data.readUInt8(25), data.readUInt8(28) > 0];
  if (isInterlaced) return undefined;
  const parts: Buffer[] = [];
  let palette = Buffer.alloc(0);
  // After eight bytes, the parts follow: length, name, data, and four bytes to check them.
  for (let index = 8; index < data.length; index += 12 + data.readUInt32BE(index)) {
    const part = data.subarray(index + 8, index + 8 + data.readUInt32BE(index));
    const name = data.toString('latin1', index + 4, index + 8);
    if (name === 'IDAT') parts.push(part);
    if (name === 'PLTE') palette = Buffer.from(part);
  }
  const packedPoints = Buffer.concat(parts);
  // The number of values for a point: one for grey (0) or a colour of the palette (3), three for RGB (2). Grey (4) and
  // RGB (6) with transparency have one more.
  const colors = { 0: 1, 2: 3, 3: 1, 4: 2, 6: 4 }[colorType] ?? 1;
  const space = { 0: '/DeviceGray', 3: `[/Indexed/DeviceRGB ${palette.length / 3 - 1}<${palette.toString('hex')}>]` }[
    colorType
  ];
  // A PDF takes the compressed points of a PNG as they are, but not their transparency.
  if (colorType < 4) {
    const parms = `/DecodeParms<</Predictor 15/Colors ${colors}/BitsPerComponent ${bits}/Columns ${width}>>`;
    const fields = `/ColorSpace${space ?? '/DeviceRGB'}/BitsPerComponent ${bits}/Filter/FlateDecode${parms}`;
    return { width, height, fields, data: packedPoints };
  }
  if (bits !== 8) return undefined;
  const points = decodePoints(inflateSync(packedPoints), height, width * colors, colors);
  const fields = `/ColorSpace/${colors === 2 ? 'DeviceGray' : 'DeviceRGB'}/BitsPerComponent 8/Filter/FlateDecode`;
  return { width, height, fields, data: deflateSync(layOnWhite(points, colors)) };
};

const pictureOf = (data: Buffer) => (data.readUInt32BE(0) === 0x89504e47 ? readPng(data) : readJpeg(data));

const colorCodeOf = (color: string) =>
  [1, 3, 5].map((index) => (Number.parseInt(color.slice(index, index + 2), 16) / 255).toFixed(3)).join(' ');

const hexOf = (text: string) => Buffer.from(text, 'utf16le').swap16().toString('hex');

/** The table that maps a font's codes to characters: each code is the character's number in Unicode. */
const makeSignTable = () => {
  const ranges = Array.from({ length: 256 }, (_, high) => {
    const page = high.toString(16).padStart(2, '0');
    return `<${page}00><${page}ff><${page}00>`;
  });
  const blocks = [0, 100, 200].map((from) => ranges.slice(from, from + 100));
  return `/CIDInit/ProcSet findresource begin 12 dict begin begincmap/CMapName/Signs def/CMapType 2 def
1 begincodespacerange<0000><ffff>endcodespacerange
${blocks.map((block) => `${block.length} beginbfrange\n${block.join('\n')}\nendbfrange`).join('\n')}
endcmap CMapName currentdict/CMap defineresource pop end end`;
};

export const PAGE = { width: 595, height: 842 };

/**
 * A document of A4 pages. Positions are in points from the upper left corner; that of a text is the start of its
 * baseline.
 */
export class PdfFile {
  private readonly objects: (string | Buffer)[] = [];
  private readonly pages: string[][] = [];
  private readonly pictures: string[] = [];

  constructor(private readonly title: string) {}

  get count() {
    return this.pages.length;
  }

  addPage() {
    this.pages.push([]);
  }

  /** Draws on the last page unless `page` is given. */
  private draw(what: string, page = this.pages.length - 1) {
    this.pages[page]?.push(what);
  }

  text(x: number, y: number, text: string, style: TextStyle = {}, page?: number) {
    const { size = 10, bold, color = '#1d2636' } = style;
    let left = x;
    for (const run of runsOf(text)) {
      const plain = `(${run.replace(/[\\()]/g, '\\$&')})`;
      const [font, code] = isLatin(run) ? [bold ? 'B' : 'A', plain] : ['C', `<${hexOf(run)}>`];
      const position = `${left.toFixed(2)} ${(PAGE.height - y).toFixed(2)}`;
      this.draw(`BT ${colorCodeOf(color)} rg /${font} ${size} Tf ${position} Td ${code} Tj ET`, page);
      left += widthOf(run, style);
    }
  }

  box(x: number, y: number, width: number, height: number, color: string) {
    this.draw(`${colorCodeOf(color)} rg ${x} ${PAGE.height - y - height} ${width} ${height} re f`);
  }

  line(x: number, y: number, toX: number, toY: number, color: string, width = 0.75) {
    this.draw(`${colorCodeOf(color)} RG ${width} w ${x} ${PAGE.height - y} m ${toX} ${PAGE.height - toY} l S`);
  }

  disc(x: number, y: number, radius: number, color: string) {
    const [middle, bow] = [PAGE.height - y, radius * 0.5523];
    const quarterFrom = (a: number, b: number) => {
      const [fromX, fromY, toX, toY] = [x + a * radius, middle + b * radius, x - b * radius, middle + a * radius];
      return `${fromX - b * bow} ${fromY + a * bow} ${toX + a * bow} ${toY + b * bow} ${toX} ${toY} c`;
    };
    const round = [quarterFrom(1, 0), quarterFrom(0, 1), quarterFrom(-1, 0), quarterFrom(0, -1)].join(' ');
    this.draw(`${colorCodeOf(color)} rg ${x + radius} ${middle} m ${round} f`);
  }

  /** Draws a picture as large as fits the box, at its left. Returns false if `data` is no picture. */
  picture(data: Buffer, x: number, y: number, width: number, height: number): boolean {
    const picture = pictureOf(data);
    if (!picture) return false;
    const size = `/Width ${picture.width}/Height ${picture.height}`;
    this.pictures.push(this.stream(`/Type/XObject/Subtype/Image${size}${picture.fields}`, picture.data));
    const scale = Math.min(width / picture.width, height / picture.height);
    const [w, h] = [picture.width * scale, picture.height * scale];
    const bottom = PAGE.height - y - (height + h) / 2;
    this.draw(`q ${w} 0 0 ${h} ${x} ${bottom} cm /P${this.pictures.length - 1} Do Q`);
    return true;
  }

  private add(object: string | Buffer): string {
    this.objects.push(object);
    return `${this.objects.length} 0 R`;
  }

  private stream(fields: string, data: Buffer): string {
    const head = Buffer.from(`<<${fields}/Length ${data.length}>>stream\n`);
    return this.add(Buffer.concat([head, data, Buffer.from('\nendstream')]));
  }

  private font(name: string) {
    return this.add(`<</Type/Font/Subtype/Type1/BaseFont/${name}/Encoding/WinAnsiEncoding>>`);
  }

  /** The font for what Helvetica lacks. It isn't embedded: the reader's computer provides one. */
  private otherFont() {
    const metrics = '/Flags 4/FontBBox[0 -200 1000 900]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 700/StemV 80';
    const descriptor = this.add(`<</Type/FontDescriptor/FontName/NotoSansCJKsc-Regular${metrics}>>`);
    const system = '/CIDSystemInfo<</Registry(Adobe)/Ordering(Identity)/Supplement 0>>';
    const descendant = this.add(
      `<</Type/Font/Subtype/CIDFontType2/BaseFont/NotoSansCJKsc-Regular${system}/DW 1000/FontDescriptor ${descriptor}>>`,
    );
    const unicode = this.stream('', Buffer.from(makeSignTable()));
    return this.add(
      `<</Type/Font/Subtype/Type0/BaseFont/NotoSansCJKsc-Regular/Encoding/Identity-H/DescendantFonts[${descendant}]/ToUnicode ${unicode}>>`,
    );
  }

  /** Returns the finished PDF: the fonts, pictures and pages, then the table with the offset of each object. */
  end(): Buffer {
    const fonts = `/A ${this.font('Helvetica')}/B ${this.font('Helvetica-Bold')}/C ${this.otherFont()}`;
    const pictures = this.pictures.map((picture, index) => `/P${index} ${picture}`).join('');
    const resources = this.add(`<</Font<<${fonts}>>/XObject<<${pictures}>>>>`);
    const contents = this.pages.map((parts) =>
      this.stream('/Filter/FlateDecode', deflateSync(Buffer.from(parts.join('\n'), 'latin1'))),
    );
    // Each page names the list of pages, which gets its number only after them.
    const listNumber = this.objects.length + contents.length + 1;
    const pages = contents.map((content) =>
      this.add(
        `<</Type/Page/Parent ${listNumber} 0 R/MediaBox[0 0 ${PAGE.width} ${PAGE.height}]/Resources ${resources}/Contents ${content}>>`,
      ),
    );
    this.add(`<</Type/Pages/Count ${pages.length}/Kids[${pages.join(' ')}]>>`);
    const catalog = this.add(`<</Type/Catalog/Pages ${listNumber} 0 R>>`);
    const info = this.add(`<</Title<feff${hexOf(this.title)}>>>`);

    const parts = [Buffer.from('%PDF-1.7\n%\xe2\xe3\xcf\xd3\n', 'latin1')];
    let position = parts[0]?.length ?? 0;
    const offsetLines = this.objects.map((object, i) => {
      const part = Buffer.concat([Buffer.from(`${i + 1} 0 obj\n`), Buffer.from(object), Buffer.from('\nendobj\n')]);
      parts.push(part);
      position += part.length;
      return `${`${position - part.length}`.padStart(10, '0')} 00000 n \n`;
    });
    const count = this.objects.length + 1;
    parts.push(
      Buffer.from(
        `xref\n0 ${count}\n0000000000 65535 f \n${offsetLines.join('')}trailer\n<</Size ${count}/Root ${catalog}/Info ${info}>>\nstartxref\n${position}\n%%EOF\n`,
      ),
    );
    return Buffer.concat(parts);
  }
}
