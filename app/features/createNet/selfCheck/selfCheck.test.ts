import { useSimulator } from '#/testing/simulator';
import { checkCodes } from '../../../../simulator/device/runs';
import { firmware } from '../../../../simulator/models';
import { openMainDevice, type Progress, readEarlierItems, readItems, runSelfCheck } from './selfCheck';

const sim = useSimulator({ speed: 20 });

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

test('the main device is opened with the password that is known, and examines itself to the end', async () => {
  sim.world.newPhone.ssid = 'MapleStreet';
  const ask = jest.fn(async () => 'Network-2026');
  const access = { kestroSid: 'ended', kestropassword: 'Wrong-2026' };
  await openMainDevice(access, ask);
  const main = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  main?.sessions.clear();
  const checkedDevice = await openMainDevice(access, ask);
  if (!checkedDevice) throw new Error('not opened');
  expect(ask).toHaveBeenCalledTimes(1);
  const seen: Progress[] = [];
  await runSelfCheck(checkedDevice, (progress) => seen.push(progress), { stop: false });
  expect(seen.at(-1)).toMatchObject({ percent: 100, isDone: true });
  expect(seen.at(-1)?.items.every(({ result }) => result === 'ok')).toBe(true);
}, 60000);

test('a device with earlier firmware examines itself as well', async () => {
  const office = sim.world.lans.find(({ id }) => id === 'office');
  const main = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  if (!office || !main) throw new Error('no office');
  Object.assign(main, { software: firmware(29) });
  office.internet = false;
  sim.world.newPhone.ssid = 'MapleStreet';
  const checkedDevice = await openMainDevice({ kestroSid: '', kestropassword: 'Network-2026' }, async () => undefined);
  if (!checkedDevice) throw new Error('not opened');
  const seen: Progress[] = [];
  await runSelfCheck(checkedDevice, (progress) => seen.push(progress), { stop: false });
  expect(seen.at(-1)).toMatchObject({
    percent: 100,
    items: [
      { name: 'Wire Connection', result: 'ok' },
      { name: 'Loop Detection', result: 'ok' },
      { result: 'error', error: 'The device may not be able to access the Internet.', advice: 'DNS\nWAN' },
    ],
  });
}, 60000);

test('results of new and earlier firmware are read', () => {
  const { ports, noLink } = checkCodes;
  const list = [
    { code: ports, status: 'checking' },
    { code: checkCodes.loop, status: 'success', list: [] },
    { code: ports, status: 'error', list: [{ code: noLink, data: { port: 'WAN' } }] },
  ];
  const { percent, isDone, items } = readItems({ process: '45.00%', list });
  expect([percent, isDone]).toEqual([56, false]);
  expect(items.map(({ result }) => result)).toEqual(['error', 'ok']);
  expect(items[0]?.error).toContain('WAN');
  const earlier = readEarlierItems({
    process: '100%',
    check_type_list: [{ check_type: 'a', name: '环路检测\t', ret: 'error' }, { check_type: 'b' }],
    check_list: [
      { cfg_check_type: 'a', result_tip: 'One<br>two', advise: '检查' },
      { cfg_check_type: 'none', result_tip: 'lost' },
    ],
  });
  expect(earlier).toMatchObject({
    percent: 100,
    isDone: false,
    items: [{ name: 'Loop Detection', error: 'One\ntwo', advice: '' }, { result: 'checking' }],
  });
});
