import * as time from '#/core/helpers/time';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite } from '#/model/signIn.fixture';
import { files } from '#/platform/files';
import { useSimulator } from '#/testing/simulator';
import { makeFirmwareFile } from '../../../../simulator/firmwareFile';
import { upgradeOnSite } from './upgradeOnSite';

const sim = useSimulator({ speed: 300 });
const line = useFaultyLine(sim, '/lan');
const VERSION = 'X62P5, Release(06186205)';

beforeAll(() => {
  for (const kind of ['log', 'debug'] as const) jest.spyOn(console, kind).mockImplementation(() => {});
  const { commonDelay } = time;
  jest.spyOn(time, 'commonDelay').mockImplementation((ms) => commonDelay(ms / 50));
});

/** Prepares firmware for a device, and tells what runs there. */
const bring = async (model: string) => {
  const network = await onSite(sim, 'harborview0001');
  const { deviceList } = await getDevicesList(network, false);
  const device = deviceList.find(({ productClass }) => productClass === model) as DeviceRecord;
  const fileName = `${model}.tar.gz`;
  await files.writeText(`${files.documentFolder}${fileName}`, `${makeFirmwareFile(model, VERSION)}`);
  const targetVersion = {
    devType: model,
    versionCode: VERSION,
    supportPids: `${model}::1.xx,${model}`,
    fileName,
    fileSize: 3,
  };
  return {
    upgrade: () =>
      upgradeOnSite({ network, device, targetVersion: { ...targetVersion, existFirmwareFile: true } }, () => {}),
    software: () => sim.world.devices.find(({ serialNumber }) => serialNumber === device.serialNumber)?.software,
    fileName,
  };
};

test.each([
  ['KIV40', 'upgradeConfirm'],
  ['LQ26-P', 'httpupg.cgi'],
])('%s has not failed when its answer to %s is lost', async (model, order) => {
  const { upgrade, software } = await bring(model);
  line.fault = ({ route, data }) => (route.includes(order) || data.method === order ? 'lost' : undefined);
  await upgrade();
  line.mend();
  expect(software()).toBe(VERSION);
});

test('a file that can’t be sent fails at once', async () => {
  const { upgrade, fileName } = await bring('LQ18-P');
  await files.remove(`${files.documentFolder}${fileName}`);
  await expect(upgrade()).rejects.toThrow('did not reach the device');
});

test('a file that the device has refused to install is sent again', async () => {
  const { upgrade, software } = await bring('VU50-P');
  line.fault = ({ data }) => (data.method === 'upgradeConfirm' ? { code: 3, error: 'busy' } : undefined);
  await expect(upgrade()).rejects.toThrow('does not install it');
  line.mend();
  await upgrade();
  expect(software()).toBe(VERSION);
});
