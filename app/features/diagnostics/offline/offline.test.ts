import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { forgetPhoneUpgrade, notePhoneUpgrade } from '#/model/devices/phoneUpgrades';
import { noteRestart } from '#/model/devices/sentAway';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { diagnoseOffline, findNearby, type SearchStep } from './diagnose';
import { explainFault, faultOf, strayDevices } from './faults';

const NEW = 'AP_3.0(1)B11P5, Release(1)';
const OLD = 'AP_3.0(1)B10P5, Release(1)';
const device = (more: Partial<DeviceRecord> = {}) =>
  ({ serialNumber: 'A', productType: 'KIV', softwareVersion: NEW, ...more }) as DeviceRecord;
const heard = (more: object = {}) => ({ sn: 'A', fault: ['Z'], isPPPOE: 'no', ...more });

describe('faults', () => {
  test.each([
    ['a switch, whatever was heard of it', device({ productType: 'FEP' }), [heard({ fault: ['A'] })], ['LOQ']],
    ['old firmware', device({ softwareVersion: OLD }), [heard()], ['Z0']],
    ['no known firmware, and nobody asked', device({ softwareVersion: '' }), undefined, ['Z0']],
    ['no known firmware, and not found', device({ softwareVersion: '' }), [], ['Z']],
    ['not found', device(), [heard({ sn: 'B' })], ['Z']],
    ['codes of its own', device(), [heard({ fault: ['A', 'E'] })], ['A', 'E']],
    ['dials in, which comes first', device(), [heard({ isPPPOE: 'yes', runMode: 'fat' })], ['Z2']],
    ['works alone', device(), [heard({ runMode: 'fat', linkStatus: 'offline' })], ['Z3']],
    ['cut off from the cloud', device(), [heard({ linkStatus: 'offline' })], ['Z100']],
    ['heard without any fault', device(), [heard({ fault: [], runMode: 'component' })], ['Z5']],
  ])('%s', (_, otherDevice, found, codes) => expect(faultOf(otherDevice, found)).toEqual(codes));

  test('the last code gives the reason, and each its advice', () => {
    const t = I18n.t;
    expect(explainFault(['A', 'E'])).toEqual({
      reason: t('netInfo.existMoreDhcp'),
      advice: [t('netInfo.pleaseCheckWan'), t('netInfo.abnormalTipLed'), t('netInfo.findDhcpInNet')],
    });
    expect(explainFault(['F']).reason).toBe(t('netInfo.notFountDev'));
    expect(explainFault(['LOQ'], 'nearby').reason).toBe(t('netInfo.notFountDev'));
    expect(explainFault(['Z5'], 'new').advice).toEqual([t('netInfo.newDeviceTip')]);
    expect(explainFault(['B'], 'new')).toEqual(explainFault(['B'], 'nearby'));
  });

  test('only devices without a network, or missing in this one, count as near by', () => {
    const found = [
      heard({ sn: 'new', networkId: '0', linkStatus: 'offline' }),
      heard({ sn: 'missing', networkId: 'net1', fault: ['B'] }),
      heard({ sn: 'online', networkId: 'net1' }),
      heard({ sn: 'strange', networkId: 'net12' }),
    ];
    const stray = strayDevices(found, ['net1'], ['online']);
    expect(stray.map(({ sn, fault }) => [sn, fault])).toEqual([
      ['new', ['Z5']],
      ['missing', ['B']],
    ]);
  });
});

describe('the search', () => {
  const sim = useSimulator({ speed: 10 });
  const line = useFaultyLine(sim);
  const devices = () => sim.world.devices.filter(({ lanId }) => lanId === 'hotel');
  const named = (name: string) => devices().find(({ hostName }) => hostName === name) as Device;
  const steps: SearchStep[] = [];
  const go = { stop: false };
  const tell = (step: SearchStep) => steps.push(step);

  beforeAll(async () => {
    jest.spyOn(console, 'log').mockImplementation(() => {});
    await signIn();
    Object.assign(named('Floor 1 room 101'), { status: 'OFF', documents: { fault: ['B'] } });
  });

  test.each([true, false])(
    'finds why access points are offline, through the cloud: %s',
    async (fromNimbo) => {
      const ssidList = [{ ssidName: 'HarborView-Staff' }];
      const network = fromNimbo
        ? networkOf(sim, 'harborview0001')
        : { ...(await onSite(sim, 'harborview0001')), ssidList };
      steps.length = 0;
      const { groups, isEstimate, time } = await diagnoseOffline(network, fromNimbo, go, tell);
      const faults = Object.fromEntries(groups.map(({ fault, devices: list }) => [`${fault}`, list.length]));
      expect([faults, isEstimate, steps]).toEqual([{ B: 1, Z: 2 }, false, ['list', 'search']]);
      expect(Math.abs(time - sim.world.clock.now())).toBeLessThan(600000);
    },
    30000,
  );

  test('a device that is installing firmware has no fault', async () => {
    const device = named('Floor 1 room 101');
    const now = Date.now();
    const job = { jobUniqueId: 'job', beginDate: now, startInterval: new Date(now).toISOString(), createTime: now };
    const upgradeJobs = [{ ...job, ends: Number.POSITIVE_INFINITY, devices: [{ device, wanted: NEW }] }];
    const hotel = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001');
    Object.assign(hotel?.documents ?? {}, { upgradeJobs });
    const { groups } = await diagnoseOffline(networkOf(sim, 'harborview0001'), true, go, tell);
    const faults = Object.fromEntries(groups.map(({ fault, devices: list }) => [`${fault}`, list.length]));
    expect(faults).toEqual({ installing: 1, Z: 2 });
    // While the main device is installing firmware, the user is not sent to its power supply.
    const main = named('Hotel gateway');
    main.status = 'OFF';
    const search = diagnoseOffline(networkOf(sim, 'harborview0001'), true, go, tell);
    await expect(search).rejects.toThrow(I18n.t('deviceUpdate.keepPower'));
    line.fault = ({ route }) => (route.includes('recommendUpgrade') ? { code: 9, msg: 'busy' } : undefined);
    const unsure = diagnoseOffline(networkOf(sim, 'harborview0001'), true, go, tell);
    await expect(unsure).rejects.toThrow(I18n.t('deviceUpdate.riskUnread'));
    main.status = 'ON';
    const estimate = await diagnoseOffline(networkOf(sim, 'harborview0001'), true, go, tell);
    expect(estimate.isRiskUnread).toBe(true);
    line.mend();
    delete hotel?.documents.upgradeJobs;
    // On site, this phone has sent the firmware.
    notePhoneUpgrade('harborview0001', device.serialNumber);
    const here = { ...(await onSite(sim, 'harborview0001')), ssidList: [{ ssidName: 'HarborView-Staff' }] };
    const { groups: seen } = await diagnoseOffline(here, false, go, tell);
    expect(seen.map(({ fault, devices: list }) => [`${fault}`, list.length])).toContainEqual(['installing', 1]);
    forgetPhoneUpgrade(device.serialNumber);
  }, 30000);

  test('finds devices near by that are not online', async () => {
    const { found } = await findNearby(networkOf(sim, 'harborview0001'), true, go);
    expect(found).toMatchObject([{ sn: named('Floor 1 room 101').serialNumber, fault: ['B'] }]);
  }, 30000);

  test('on site, finding nothing near by is no failure', async () => {
    const point = named('Floor 1 room 101');
    const { status, documents } = point;
    Object.assign(point, { status: 'ON', documents: {} });
    const network = { ...(await onSite(sim, 'harborview0001')), ssidList: [{ ssidName: 'HarborView-Staff' }] };
    expect(await findNearby(network, false, go)).toEqual({ found: [] });
    Object.assign(point, { status, documents });
  }, 30000);

  test('the user reads why no device could search', async () => {
    const otherDevices = devices().filter(({ productType }) => productType !== 'VUX');
    const versions = new Map(otherDevices.map((otherDevice) => [otherDevice, otherDevice.software]));
    for (const otherDevice of otherDevices) otherDevice.software = OLD;
    const search = findNearby(networkOf(sim, 'harborview0001'), true, go);
    await expect(search).rejects.toThrow(I18n.t('utils.noKivDev2FindDev'));
    for (const [otherDevice, software] of versions) otherDevice.software = software;
  });

  test('on another Wi-Fi, the user reads which one to join', async () => {
    const network = { ...(await onSite(sim, 'harborview0001')), mainSsid: 'Elsewhere', nimboGroupId: undefined };
    await expect(diagnoseOffline(network, false, go, tell)).rejects.toThrow('Elsewhere');
  });

  test('without a main device online, the user reads which one is missing', async () => {
    const main = devices().find(({ role }) => role === 'master') as Device;
    main.status = 'OFF';
    const network = networkOf(sim, 'harborview0001');
    await expect(diagnoseOffline(network, true, go, tell)).rejects.toThrow(main.serialNumber);
    noteRestart(network, device({ serialNumber: main.serialNumber }));
    await expect(diagnoseOffline(network, true, go, tell)).rejects.toThrow(`Restarting: ${main.productClass}`);
    main.status = 'ON';
  });

  test('for switches and a network without faults, the list of devices is enough', async () => {
    const office = networkOf(sim, 'maplestreet001');
    expect(await diagnoseOffline(office, true, go, tell)).toMatchObject({ groups: [], isEstimate: false });
    const access = sim.world.devices.find(({ hostName }) => hostName === 'Office switch') as Device;
    access.status = 'OFF';
    store.dispatch(appActions.clearCloudDeviceList());
    const { groups } = await diagnoseOffline(office, true, go, tell);
    expect(groups).toMatchObject([{ fault: ['LOQ'] }]);
    // The user isn't sent to the cable of a device that he has restarted.
    noteRestart(office, device({ serialNumber: access.serialNumber }));
    expect((await diagnoseOffline(office, true, go, tell)).groups).toMatchObject([{ fault: ['restarting'] }]);
  });
});
