/*
 * Runs `readUpgrade` and `sendFirmware` against a simulated pair of bridges. The one test
 * downloads firmware to the phone, loses the answer to the first sending, sends again, and then
 * checks that the near bridge was upgraded and the far one was not.
 */
import { commonDelay } from '#/core/helpers/time';
import { configure, developmentSettings, settings } from '#/core/settings';
import { downloadFirmware, findUpgrade } from '#/features/upgrade';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { atOlderBridge } from './olderBridge';
import { readUpgrade, sendFirmware } from './sendFirmware';

const sim = useSimulator({ site: 'bridges', speed: 300 });
const line = useFaultyLine(sim, '/lan');
const [HEAD, FAR] = ['16:B9:60:00:3C:31', '16:B9:60:00:3C:32'] as const;
const device = (mac: string) => sim.world.devices.find((otherDevice) => otherDevice.mac === mac) as Device;
/**
 * Has the shape of the `runAtBridge` argument, so `sendFirmware` can take it directly.
 */
const ask = <T>(work: (weburl: string, sid: string) => Promise<T>) => atOlderBridge({ mac: HEAD }, work);

test('firmware that is on the phone goes to the bridge, once', async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  sim.world.newPhone.ssid = '@Tolvar-b3C31';
  const bridge = device(HEAD);
  expect((await ask(readUpgrade)).firmware).toBeUndefined();
  const { target } = await findUpgrade('PYK01', bridge.hardware, bridge.software);
  // Finding an upgrade is not enough: `firmware` stays undefined until the file has been
  // downloaded.
  expect((await ask(readUpgrade)).firmware).toBeUndefined();
  // Firmware files don't come through the faulty line.
  const throughLine = { ...settings };
  configure(developmentSettings(sim.url));
  await downloadFirmware(target as NonNullable<typeof target>, () => {}, new AbortController().signal);
  configure(throughLine);
  // Read ahead of the first sending, because the loop below waits for the version to differ from
  // this one.
  const before = bridge.software;
  // The answer gets lost: the bridge has the file, and it may be sent again.
  line.fault = ({ route }) => (route.includes('upgradeLocal') ? 'lost' : undefined);
  await expect(sendFirmware(ask, () => {})).rejects.toThrow('did not reach');
  line.mend();
  await sendFirmware(ask, () => {});
  // `sendFirmware` ends when the installation begins, so the new version shows up only later.
  while (bridge.software === before) await commonDelay(50);
  await commonDelay(500);
  expect((await ask(readUpgrade)).firmware).toBeUndefined();
  expect(device(FAR).software).toBe(before);
});
