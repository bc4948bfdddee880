import { createHash } from 'node:crypto';
import { restart } from './device/life';
import type { Device, World } from './world';

/** Makes a firmware file. Its first lines name its models and its version. */
export const makeFirmwareFile = (models: string, version: string, size = 400_000): Buffer => {
  const file = Buffer.alloc(size, 0x2e);
  file.write(`FIRMWARE\n${models}\n${version}\n`);
  return file;
};

export const digestOf = (file: Buffer) => createHash('sha256').update(file).digest('hex');

/** Returns the version in a firmware file, or undefined if the device doesn't accept the file. */
export const versionFor = (device: Device, file: Buffer | undefined): string | undefined => {
  const [mark, models = '', version] = (file ?? Buffer.alloc(0)).subarray(0, 400).toString('utf8').split('\n');
  const fits = models.split(',').some((model) => model.split('::')[0] === device.productClass);
  return mark === 'FIRMWARE' && fits && device.documents.firmware !== 'refused' ? version : undefined;
};

const INSTALLATION_SECONDS = 90;

/**
 * Installs a version and restarts the device. With the document `firmware` "kept" it comes back with the old version,
 * with "lost" it doesn't come back.
 */
export const install = (world: World, device: Device, version: string) => {
  const { firmware } = device.documents;
  restart(world, device, INSTALLATION_SECONDS);
  world.clock.after(INSTALLATION_SECONDS * 1000 - 1, () => {
    if (firmware === 'lost') device.status = 'OFF';
    else if (!firmware) device.software = version;
  });
};
