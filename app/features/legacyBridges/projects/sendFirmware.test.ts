import { commonDelay } from '#/core/helpers/time';
import { downloadFirmware, findUpgrade } from '#/features/upgrade';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { atOlderBridge } from './olderBridge';
import { readUpgrade, sendFirmware } from './sendFirmware';

const sim = useSimulator({ site: 'bridges', speed: 300 });
const [HEAD, FAR] = ['16:B9:60:00:3C:31', '16:B9:60:00:3C:32'] as const;
const device = (mac: string) => sim.world.devices.find((one) => one.mac === mac) as Device;
const ask = <T>(work: (weburl: string, sid: string) => Promise<T>) => atOlderBridge({ mac: HEAD }, work);

test('firmware that is on the phone goes to the bridge, once', async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  sim.world.newPhone.ssid = '@Tolvar-b3C31';
  const bridge = device(HEAD);
  expect((await ask(readUpgrade)).firmware).toBeUndefined();
  const { target } = await findUpgrade('PYK01', bridge.hardware, bridge.software);
  expect((await ask(readUpgrade)).firmware).toBeUndefined();
  await downloadFirmware(target as NonNullable<typeof target>, () => {}, new AbortController().signal);
  const before = bridge.software;
  await sendFirmware(ask, () => {});
  while (bridge.software === before) await commonDelay(50);
  await commonDelay(500);
  expect((await ask(readUpgrade)).firmware).toBeUndefined();
  expect(device(FAR).software).toBe(before);
});
