import { useSimulator } from '#/testing/simulator';
import { getApOui, initApOui } from './measurement';

let mockOffline = true;
jest.mock('./apVendors.json', () => {
  if (mockOffline) throw new Error('no network');
  return { default: jest.requireActual('./apVendors.json') };
});

const sim = useSimulator();

test("the table of makers that could not be loaded at the start is loaded when it's needed", async () => {
  const air = { password: '', level: -50, frequency: 2462, lanId: '', deviceSn: '', alone: false };
  sim.world.strangers.push({ ...air, ssid: 'Next door', bssid: '00:05:5d:00:00:01' });
  sim.world.newPhone.ssid = 'Next door';
  const onLoaded = jest.fn();
  initApOui();
  await getApOui(onLoaded);
  mockOffline = false;
  await getApOui(onLoaded);
  expect(onLoaded.mock.calls).toEqual([[''], ['D-Link']]);
});
