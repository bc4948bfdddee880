import { randomBytes } from '@noble/ciphers/utils.js';
import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { judgeNewVersion } from '#/core/helpers/version';

const hash = (...parts: string[]) => bytesToHex(md5(utf8ToBytes(parts.join(':'))));
const createNonce = () => bytesToHex(randomBytes(8));

/**
 * Returns the `Authorization` for newer smart switches. They check neither the address nor a challenge of their own, so
 * one value works for every request.
 */
export const getLoqDigest = (serial: string, password: string): string => {
  const nonce = createNonce();
  const cnonce = createNonce();
  const count = `${new DataView(randomBytes(4).buffer).getUint32(0)}`;
  const response = hash(hash(DEVICE_ADMIN_USER, 'Vanlo', password), nonce, count, cnonce, 'auth', hash('POST', '/'));
  return (
    `Digest username="${DEVICE_ADMIN_USER}", realm="Vanlo", nonce="${nonce}", uri="/",` +
    `  response="${response}",opaque="${serial}", qop=auth, nc=${count}, cnonce="${cnonce}"`
  );
};

/**
 * Returns the login that each request to a smart switch carries: a digest for newer switches, the password for older
 * ones.
 */
export const loqToken = (device: { serialNumber: string; softwareVersion?: string }, password: string): string =>
  judgeNewVersion(device.softwareVersion, 3) ? getLoqDigest(device.serialNumber, password) : password;
