/*
 * Checks how `atMainDevice` and `atDevice` recover from an ended session, and that they verify
 * whose device has answered before they repeat the work. The phone is on the villa's Wi-Fi, and
 * `line` records the requests in order.
 */
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { useSimulator } from '#/testing/simulator';
import { atDevice } from './deviceSession';
import { atMainDevice } from './mainDeviceSession';

const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');
const [kestroPassword, mainDeviceSn] = ['Network-2026', 'main'];
/**
 * A login request carries no module, so it is listed as 'login'.
 */
const modules = () => line.requests.map(({ data }) => (data.params as { module?: string }).module ?? 'login');

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'CedarLane';
  line.mend();
});

test('a device is asked once for its network, after the login', async () => {
  const villa: NetworkRecord = { lnid: 'cedarlane00001', kestroPassword, kestroUserToken: 'ended' };
  for (let i = 0; i < 2; i++) await atMainDevice(villa, kestroSysinfoUrl);
  // The first call fails with the ended session, signs in, checks the network's id and repeats its
  // work: four requests. The second call needs only its own.
  expect(modules()).toEqual(['sysinfo', 'login', 'networkId', 'sysinfo', 'sysinfo']);
});

test("what is meant for one network doesn't reach another that has the same addresses and password", async () => {
  const office: NetworkRecord = { lnid: 'maplestreet001', kestroPassword, kestroUserToken: 'ended', mainDeviceSn };
  const point = sim.world.devices.find(({ lanId, productType }) => lanId === 'villa' && productType === 'KIV');
  const item = { serialNumber: 'office', localIp: point?.ip } as DeviceRecord;
  const write = jest.fn(kestroSysinfoUrl);
  const fault = I18n.t('errorCode.authWrongLnid');
  await expect(atMainDevice(office, write)).rejects.toThrow(fault);
  await expect(atDevice({ network: office, item }, write)).rejects.toThrow(fault);
  // The only call is the main device's first attempt with the ended session. The login succeeds as
  // the passwords match, but the id check throws before a repeat, and `atDevice` never gets as far
  // as `write`.
  expect(write.mock.calls).toEqual([[undefined, 'ended']]);
});
