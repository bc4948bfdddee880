import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { hasGateway, lookForDevices, wakeDevices } from './comingOnline';

const HOTEL = 'harborview0001';
const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');

test('the main device wakes devices that the cloud doesn’t hear, except smart switches', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  const network = await onSite(sim, HOTEL);
  const ownDevices = sim.world.devices.filter(({ networkId, status }) => networkId === HOTEL && status === 'ON');
  const unheard = ['KIV', 'LOQ'].map((type) => ownDevices.find(({ productType }) => productType === type));
  for (const device of unheard) Object.assign(device?.documents ?? {}, { cwmp: false });
  const silent = async () => {
    const { deviceList } = await lookForDevices(networkOf(sim, HOTEL));
    expect(hasGateway(deviceList)).toBe(true);
    return deviceList.filter(
      (device) =>
        !isOnlineNow(device) && unheard.some((otherDevice) => otherDevice?.serialNumber === device.serialNumber),
    );
  };
  const before = await silent();
  expect(before).toHaveLength(2);
  const isWaking = ({ data }: { data: object }) => JSON.stringify(data).includes('easycwmp');
  const calls = () => line.requests.filter(isWaking).length;
  line.fault = (request) => (isWaking(request) && calls() < 3 ? { code: 1, error: 'busy' } : undefined);
  await wakeDevices(network, [...before, { ...before[0], serialNumber: "x'; reboot" } as never]);
  expect(await silent()).toMatchObject([{ productType: 'LOQ' }]);
  expect(calls()).toBe(3);
});
