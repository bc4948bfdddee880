import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { getMainPower, setDevicePower } from './radioPower';
import { readWanType } from './readWanType';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim, '/');
let home: NetworkRecord;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn('owner@example.com');
  home = networkOf(sim, 'birchroad00007');
  const { deviceList } = await getDevicesList(home, true);
  Object.assign(home, { deviceList, masterList: deviceList.slice(0, 1), mainDeviceSn: deviceList[0]?.serialNumber });
});

const radios = () =>
  sim.world.devices
    .filter(({ networkId }) => networkId === home.lnid)
    .map((device) => device.radios.map(({ channel, power }) => [channel, power]));

test('all devices get the power on both bands and keep their channels', async () => {
  const before = radios();
  expect(await setDevicePower(2, home)).toBe(0);
  expect(radios()).toEqual(before.map((device) => device.map(([channel]) => [channel, 50])));
  expect(await getMainPower(home)).toEqual({ success: true, index: 2 });
});

test('setting the power fails if one device refuses it, even if the next one accepts', async () => {
  expect(await setDevicePower(0, home)).toBe(0);
  const writes = ({ method, route }: SentRequest) => method === 'PUT' && route.includes('channel_power');
  let isFirst = true;
  line.fault = (request) => {
    if (!writes(request) || !isFirst) return undefined;
    isFirst = false;
    return { code: 1, msg: 'busy' };
  };
  expect(await setDevicePower(1, home)).toBe(-1);
  expect(radios().map(([low]) => low?.[1])).toEqual([75, 100]);

  // Stops at a device whose channels can't be read, without writing it.
  line.mend();
  const [firstDevice, second] = home.deviceList as DeviceRecord[];
  const deviceList = [firstDevice, { ...firstDevice, serialNumber: 'UNKNOWN' }, second] as DeviceRecord[];
  expect(await setDevicePower(2, { ...home, deviceList })).toBe(-1);
  expect(radios().map(([low]) => low?.[1])).toEqual([50, 100]);

  line.fault = () => 'cut';
  await expect(setDevicePower(1, home)).rejects.toThrow('No answer');
  line.mend();
});

test.each([
  ['pppoe', 'pppoeName'],
  ['DHCP', 'dhcpName'],
  ['static', 'staticIpName'],
])('the type of a %s line has a name', async (proto, name) => {
  const router = sim.world.devices.find(({ serialNumber }) => serialNumber === home.mainDeviceSn);
  Object.assign(router?.documents ?? {}, { network: { wan: [{ proto }] } });
  expect(await readWanType(home)).toEqual({ name: `baseScene.${name}` });
});
