/// <reference types="node" />
import { crc32, deflateSync } from 'node:zlib';

const makeChunk = (name: string, content: Buffer): Buffer => {
  const body = Buffer.concat([Buffer.from(name), content]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(content.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, sum]);
};

const DEFAULT_SIZE_PX = 120;

/**
 * Returns a square PNG in greys. `shade` gives the grey of a point, 0 (black) to 255; its `x` and `y` go from 0 to 1.
 */
export const drawPicture = (shade: (x: number, y: number) => number, size = DEFAULT_SIZE_PX): Buffer => {
  // The 0 before each row says that its points are greys, not differences from their neighbours.
  const rows = Array.from({ length: size }, (_, y) =>
    Buffer.from([0, ...Array.from({ length: size }, (_, x) => shade((x + 0.5) / size, (y + 0.5) / size))]),
  );
  const header = Buffer.alloc(13);
  header.writeUInt32BE(size, 0);
  header.writeUInt32BE(size, 4);
  // Eight bits of grey for each point.
  header.writeUInt8(8, 8);
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    makeChunk('IHDR', header),
    makeChunk('IDAT', deflateSync(Buffer.concat(rows))),
    makeChunk('IEND', Buffer.alloc(0)),
  ]);
};
