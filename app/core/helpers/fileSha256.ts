import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { fromBase64 } from '#/core/base64';
import { files } from '#/platform/files';

const CHUNK_BYTES = 1 << 20;

/** Returns the SHA-256 of a file in hexadecimal. Reads it in chunks: a phone has no memory for the whole. */
export const fileSha256 = async (path: string, size: number): Promise<string> => {
  const digest = sha256.create();
  for (let offset = 0; offset < size; ) {
    const piece = fromBase64(await files.readBase64(path, offset, CHUNK_BYTES));
    if (!piece.length) throw new Error(`${path} ended early`);
    digest.update(piece);
    offset += piece.length;
  }
  return bytesToHex(digest.digest());
};
