/// <reference types="node" />
import type { IncomingMessage } from 'node:http';
import type { Doc } from './world';

const MAX_BODY_BYTES = 64 * 1024 * 1024;

export const readAll = (request: IncomingMessage): Promise<Buffer> =>
  new Promise((resolve, reject) => {
    const parts: Buffer[] = [];
    let size = 0;
    request.on('data', (part: Buffer) => {
      size += part.length;
      if (size > MAX_BODY_BYTES) {
        reject(new Error('too large'));
        request.destroy();
      } else parts.push(part);
    });
    request.on('end', () => resolve(Buffer.concat(parts)));
    request.on('error', reject);
  });

const parseParts = (raw: Buffer, boundary: string): Doc => {
  const fields: Doc = {};
  const text = raw.toString('latin1');
  for (const part of text.split(`--${boundary}`).slice(1, -1)) {
    const end = part.indexOf('\r\n\r\n');
    const head = part.slice(0, end);
    const name = /name="([^"]*)"/.exec(head)?.[1] ?? '';
    const file = /filename="([^"]*)"/.exec(head)?.[1];
    const data = Buffer.from(part.slice(end + 4, -2), 'latin1');
    fields[name] =
      file === undefined ? data.toString('utf8') : { name: Buffer.from(file, 'latin1').toString('utf8'), data };
  }
  return fields;
};

/**
 * Returns the fields of a request's body, which may be JSON or a form, or `{text}` if it is neither. Devices get JSON
 * with the content type of a form, so JSON is tried first.
 */
export const parseBody = (raw: Buffer, contentType = ''): Doc => {
  const boundary = /boundary="?([^";]+)/.exec(contentType)?.[1];
  if (boundary) return parseParts(raw, boundary);
  const text = raw.toString('utf8');
  if (!text) return {};
  try {
    const parsed = JSON.parse(text);
    return typeof parsed === 'object' && parsed ? parsed : { text };
  } catch {
    if (!contentType.includes('urlencoded')) return { text };
    const fields: Doc = {};
    for (const [name, value] of new URLSearchParams(text)) {
      fields[name] = name in fields ? [fields[name], value].flat() : value;
    }
    return fields;
  }
};
