import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { switching } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import { isEligible, readLoopSwitches, setLoop } from './loops';
import { readSnoopSwitches, type SnoopSite, type SnoopSwitch, trustedPorts, writeSnooping } from './snooping';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());

const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;
const hosts = ['Core switch', 'Floor 1 switch', 'Floor 2 switch', 'Floor 3 switch'];

const siteOf = async (fromNimbo: boolean): Promise<SnoopSite> => {
  if (fromNimbo) return { network: networkOf(sim, 'harborview0001'), fromNimbo };
  const mainDeviceSn = named('Hotel gateway').serialNumber;
  const masterList = [{ serialNumber: mainDeviceSn, mac: named('Hotel gateway').mac }] as never;
  return { network: { ...(await onSite(sim, 'harborview0001')), mainDeviceSn, masterList }, fromNimbo };
};

describe.each([true, false])('through the cloud: %s', (fromNimbo) => {
  test('loops are prevented on all switches but the one that refuses', async () => {
    const site = await siteOf(fromNimbo);
    const [refusing, old] = [named('Floor 1 switch'), named('Floor 3 switch')];
    const { software } = old;
    for (const host of hosts) switching(named(host)).guard = { enable: false, off: [] };
    old.software = software.replace(/Release\(\d+\)/, 'Release(05010101)');
    const parts: number[] = [];
    const found = await readLoopSwitches(site, (part) => parts.push(part.length));
    expect(parts).toEqual([1, 2, 3, 4]);
    const eligible = found.filter(isEligible);
    expect(eligible.map(({ serialNumber }) => serialNumber)).not.toContain(old.serialNumber);
    expect(eligible).toHaveLength(3);

    let refuses = false;
    line.fault = ({ method, route }) =>
      refuses && method !== 'GET' && /loop/.test(route) ? { code: 5, result: 'no' } : undefined;
    const done = [];
    for (const one of eligible) {
      refuses = one.serialNumber === refusing.serialNumber;
      done.push(await setLoop(site, one, true));
    }
    old.software = software;
    const failed = done.filter(({ errorMsg }) => errorMsg);
    expect(failed.map(({ serialNumber }) => serialNumber)).toEqual([refusing.serialNumber]);
    // It can be tried again.
    expect(failed.every((one) => isEligible(one) && !one.enable)).toBe(true);
    expect(done.filter(({ enable }) => enable)).toHaveLength(done.length - failed.length);
  });

  test('the way to the gateway is always trusted, and what others chose stays', async () => {
    const site = await siteOf(fromNimbo);
    for (const host of hosts) switching(named(host)).snooping = { enable: false, option82: false, ports: [] };
    const found = await readSnoopSwitches(site, () => {});
    expect(found).toHaveLength(4);
    for (const host of ['Core switch', 'Floor 2 switch']) {
      const device = named(host);
      const uplink = device.ports.findIndex(({ linkedTo }) => linkedTo === device.parentSn);
      const one = found.find(({ serialNumber }) => serialNumber === device.serialNumber) as SnoopSwitch;
      // A colleague is quicker.
      switching(device).snooping = { enable: false, option82: true, ports: [9] };
      await writeSnooping(site, one, true, [14]);
      const { enable, ports, option82 } = switching(device).snooping;
      expect([enable, option82, [...ports].sort((a, b) => a - b)]).toEqual([true, true, [uplink, 9, 14]]);
    }
  });

  test('a switch that can’t be read is not written to', async () => {
    const site = await siteOf(fromNimbo);
    const device = named('Core switch');
    const [one] = await readSnoopSwitches(site, () => {});
    expect(trustedPorts(one as SnoopSwitch, fromNimbo)).toContain(14);
    const before = structuredClone(switching(device).snooping);
    line.mend();
    line.fault = ({ route, data }) =>
      /snoop/i.test(`${route} ${JSON.stringify(data)}`) ? { code: 9, msg: 'busy' } : undefined;
    await expect(writeSnooping(site, one as SnoopSwitch, false, [])).rejects.toThrow();
    expect(line.asked.filter(({ method, route }) => method === 'PUT' && /snoop/i.test(route))).toEqual([]);
    expect(switching(device).snooping).toEqual(before);
  });
});

test('without a panel or a way to the gateway it stays off', async () => {
  const site = await siteOf(true);
  const device = named('Floor 1 switch');
  const { parentSn } = device;
  switching(device).snooping = { enable: false, option82: false, ports: [] };
  device.parentSn = '';
  device.documents.cloudPorts = undefined;
  const read = async () =>
    (await readSnoopSwitches(site, () => {})).find((one) => one.serialNumber === device.serialNumber) as SnoopSwitch;
  await expect(writeSnooping(site, await read(), true, [])).rejects.toThrow('No port is trusted');
  line.fault = ({ route }) =>
    route.includes(device.serialNumber) && /panel|slots/.test(route) ? { code: 9 } : undefined;
  const unread = await read();
  expect(unread.state).toBeUndefined();
  expect(unread.errorMsg).toBeTruthy();
  await expect(writeSnooping(site, unread, true, [1])).rejects.toThrow();
  device.parentSn = parentSn;
  expect(switching(device).snooping.enable).toBe(false);
});
