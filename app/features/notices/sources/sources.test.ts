/*
 * Runs the notice sources and the pages behind alarms against a simulated world, from raising an
 * alarm to reading, pressing and deleting its notice. The last two imports matter for their effect
 * alone: they register the navigators and sources that `getAllNotices` then draws on. Tests
 * prepare the world and the stored network, read the notices, pick some by type and look at their
 * data or at the recorded navigation. `line.fault` replaces the answers of chosen routes, and each
 * test starts with the line mended. World and store are shared, so some tests put back what they
 * changed.
 */
import { toast } from '#/core/helpers/toast';
import { navigate, navigateByName } from '#/core/navigation';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { notePhoneUpgrade } from '#/model/devices/phoneUpgrades';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import type { Device, Doc, Network } from '../../../../simulator/world';
import { getGlobleNotice, getNoticeClassSummary } from '../registry/accountNotices';
import { noticeLine } from '../registry/category';
import { type NoticeRecord, olderThan } from '../registry/NoticeRecord';
import { getAllNotices } from '../registry/networkNotices';
import { rebuildLoqDhcpLog } from './alarmLogs';
import './noticeNavigatorsModule';
import './noticeSourcesModule';

// Navigation is only recorded, so a test can read which page would have opened. The other exports
// stay real, and `navigateByName` reports success unless a test makes it fail.
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  hasRoute: jest.fn(() => true),
  navigate: jest.fn(),
  navigateByName: jest.fn(() => true),
}));

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => {
  line.mend();
  // This forgets the recorded calls but keeps the implementations, so `navigateByName` still
  // returns true.
  jest.clearAllMocks();
  // Some tests choose another edition; this takes it back before the next one.
  configure({ edition: 'intl' });
});

const inWorld = (lnid: string) => sim.world.networks.find((network) => network.lnid === lnid) as Network;
const join = (ssid: string) => {
  // `newPhone` changes along with the phones already in the world, so it doesn't matter which of
  // them stands for the app.
  for (const phone of [sim.world.newPhone, ...sim.world.phones.values()]) phone.ssid = ssid;
};
const named = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device;
const raise = (lnid: string, warnings: Doc[]) => {
  // Months count from 0, so this is midnight UTC on the first of June. In the GMT+08:00 that
  // `visited` sets, it reads 08:00, as in the expected texts.
  const createTime = Date.UTC(2026, 5, 1);
  // The new list replaces the network's earlier alarms. `row` is spread last, so a test can give
  // an alarm its own `createTime`.
  inWorld(lnid).documents.warnings = warnings.map((row) => ({ id: sim.world.nextId(), createTime, ...row }));
};

/** As the network's page has prepared it. */
const visited = (lnid: string, fields: Partial<NetworkRecord> = {}): NetworkRecord => {
  const network = { ...networkOf(sim, lnid), skills: ['offlineCheck'], timezone: 'GMT+08:00', ...fields };
  networkStore.upsertNetworkInMem(network);
  // The store's own record is returned, not the object built above, so that a test can see what a
  // notice later writes to it.
  return networkStore.queryNetwork({ filter: (otherNetwork) => otherNetwork.lnid === lnid })[0] as NetworkRecord;
};
const ofTypes = (notices: NoticeRecord[], ...types: number[]) =>
  notices.filter(({ data }) => types.includes(data.warnType));
/**
 * Returns the arguments of the last `navigate` call, page first. Calls of `navigateByName` are not
 * among them, and a missing notice presses nothing, which leaves an earlier call or undefined.
 */
const press = async (notice: NoticeRecord | undefined) => {
  await notice?.navigateFunc(notice.data);
  return jest.mocked(navigate).mock.lastCall;
};

describe('through the cloud', () => {
  test('of many alarms, the newest are read, with the number of older ones', async () => {
    raise(
      'cedarlane00001',
      Array.from({ length: 60 }, () => ({ warnType: 8003 })),
    );
    const notices = ofTypes(await getAllNotices(true, visited('cedarlane00001'), 'remote'), 8003);
    // Of the 60 alarms raised, 50 are in the list, and the other 10 are only counted.
    expect([notices.length, olderThan(notices)]).toEqual([50, 10]);
  });

  test.each([
    ['端口', '发现DHCP服务器'],
    ['พอร์ต', 'พบ DHCP Server ที่ '],
    ['Порт ', ' обнаружил DHCP-сервер '],
  ])('a switch’s log about other DHCP servers is readable in any language (%s)', async (port, found) => {
    const entry = (name: string, end: number) =>
      `${port}${name}${found}ip:10.0.0.${end} mac:00005e00531${end} vlanId:1`;
    // The two entries follow the serial number and each other without any separator, so the log
    // has to be split in spite of the changing words around the port.
    const { warnLog } = await rebuildLoqDhcpLog(null, Date.now(), `G1RL123456789${entry('Gi0/3', 8)}${entry('4', 9)}`);
    const lines = warnLog.split('\n').map((line) => line.trim());
    expect(lines[0]).toContain('Switch G1RL123456789 saw');
    expect(lines.filter((line) => /^(IP|Port)/.test(line))).toEqual([
      ...['IP: 10.0.0.8', 'Port: Gi0/3'],
      ...['IP: 10.0.0.9', 'Port: 4'],
    ]);
  });

  test('packed logs become readable, others stay as they are', async () => {
    const two = '冲突:MAC:04:18:d6:00:00:01,IP:192.168.1.1,VLAN1;MAC:02:00:00:00:00:02,IP:192.168.1.2,VLAN1';
    // Joining with 'Port ' puts that word before each entry: 'SW1Port 3 found…Port 4 found…'. The
    // second alarm has a type whose logs are normally packed, but a text that doesn't fit the
    // pattern.
    raise('cedarlane00001', [
      { warnType: 12042, warnLog: two },
      { warnType: 12042, warnLog: 'written otherwise' },
      {
        warnType: 12040,
        warnLog: [
          'SW1',
          '3 found a DHCP server ip:10.0.0.9 mac:00005e005312 vlanId:1',
          '4 found a DHCP server ip:10.0.0.8 mac:00005e005313 vlanId:1',
        ].join('Port '),
      },
      { warnType: 12122, warnLog: 'DeviceType:AC60,SN:abc1,IP:10.0.0.2;DeviceType:AC60,SN:abc2,IP:10.0.0.3;' },
    ]);
    const notices = await getAllNotices(true, visited('cedarlane00001'), 'remote');
    // Log and solution are joined by '|', so 'undefined' after it means that the alarm got no
    // solution. Two devices in the first log make '1 other device' in its advice, as one may go
    // on.
    const texts = ofTypes(notices, 12042, 12040, 12122).map(({ data }) => `${data.warnLog}|${data.solution}`);
    expect(texts).toMatchInlineSnapshot(`
[
  "These devices gave out addresses at 2026-06-01 08:00:
Device 1
    Maker: Ubiquiti
    MAC: 04:18:D6:00:00:01
    IP: 192.168.1.1
Device 2
    Maker: Unknown
    MAC: 02:00:00:00:00:02
    IP: 192.168.1.2
|Only one device may give out addresses. Turn DHCP off on 1 other device.",
  "written otherwise|undefined",
  "Switch SW1 saw several DHCP servers at 2026-06-01 08:00:
Device 1
    Maker: Unknown
    MAC: 00:00:5E:00:53:12
    IP: 10.0.0.9
    Port: 3
Device 2
    Maker: Unknown
    MAC: 00:00:5E:00:53:13
    IP: 10.0.0.8
    Port: 4
|undefined",
  "Several access controllers at 2026-06-01 08:00:
Device 1
    Model: AC60
    SN: ABC1
    IP: 10.0.0.2
    
Device 2
    Model: AC60
    SN: ABC2
    IP: 10.0.0.3
    
|Keep one access controller and turn the others off.",
]
`);
  });

  test('a network shows no alarms of others, and an answer without a list is a failure', async () => {
    raise('cedarlane00001', [{ warnType: 8003, warnLog: '' }]);
    const alarms = async (network: NetworkRecord) => ofTypes(await getAllNotices(true, network, 'remote'), 1001, 8003);
    // Without a group id the network can't have alarms in the cloud, and those of the other
    // network must not turn up instead.
    expect(await alarms({ ...networkOf(sim, 'maplestreet001'), nimboGroupId: undefined })).toEqual([]);
    const network = visited('cedarlane00001');
    expect(await alarms(network)).toHaveLength(1);
    // The code says success, but the list is missing. If that passed for an empty list, the alarm
    // read before would vanish and the count below would be 0.
    line.fault = ({ route }) => (route.includes('/networks/warnings') ? { code: 0 } : undefined);
    expect(await alarms(network)).toHaveLength(1);
  });

  test('deleting an alarm can switch off its type, even if the alarm has gone already', async () => {
    raise('cedarlane00001', [{ warnType: 7003, warnLog: '' }]);
    const network = visited('cedarlane00001');
    const [alarm] = ofTypes(await getAllNotices(true, network, 'remote'), 7003);
    expect(await alarm?.delFunc?.(alarm.data)).toMatchObject({ success: true });
    // Called without arguments, this shows the list as the deletion left it, with no forced
    // reading.
    expect(ofTypes(await getAllNotices(), 7003)).toEqual([]);
    // The same alarm is deleted a second time. That it has gone must not count as a failure, or
    // its type could not be switched off any more.
    expect(await alarm?.delFunc?.(alarm.data, { enable: false })).toMatchObject({ success: true });
    expect(inWorld('cedarlane00001').documents.warnSwitches).toContainEqual(
      expect.objectContaining({ warnType: 7003, warnEnable: false }),
    );
    // Now only the request for the switch is refused, and its message has to reach the caller.
    line.fault = ({ route }) => (route.includes('/config') ? { code: 5, msg: 'no right' } : undefined);
    expect(await alarm?.delFunc?.(alarm.data, { enable: false })).toMatchObject({ success: false, msg: 'no right' });
  });

  test('a user who may only look can’t delete alarms', async () => {
    raise('cedarlane00001', [{ warnType: 7003, warnLog: '' }]);
    const network = visited('cedarlane00001', { syncNimboStatus: 'SYNCOK', isShared: true });
    const [alarm] = ofTypes(await getAllNotices(true, network, 'remote'), 7003);
    line.fault = ({ route }) => (route.includes('privilege') ? { code: 0, privilege: 'READ' } : undefined);
    const refused = { success: false, msg: I18n.t('common.noPrermission') };
    expect(await alarm?.delFunc?.(alarm.data)).toMatchObject(refused);
    // The right is checked before anything is sent, so the refusal doesn't depend on the cloud
    // turning the request down.
    expect(line.requests.some(({ method }) => method === 'DELETE')).toBe(false);
    // The stored network outlives this test, so it stops being a shared one for the tests that
    // follow.
    visited('cedarlane00001', { isShared: false });
  });

  test('each alarm opens the page where it can be solved', async () => {
    const { serialNumber: sn } = named('Villa router');
    raise('cedarlane00001', [
      { warnType: 1001 },
      { warnType: 9008, sn },
      { warnType: 7012, sn, identityKey: '3' },
      { warnType: 12042, warnLog: '' },
      { warnType: 12040, warnLog: '', sn },
    ]);
    const network = visited('cedarlane00001');
    const notices = await getAllNotices(true, network, 'remote');
    const open = async (type: number) => press(ofTypes(notices, type)[0]);
    expect(await open(1001)).toMatchObject(['NetOffDevInfo', { flag: 'FromNimbo', localOnly: false }]);
    // The alarm's `identityKey` arrives at the device's page as the port to look at.
    expect(await open(7012)).toMatchObject([expect.any(String), { item: { serialNumber: sn, IPCWarnPort: '3' } }]);
    expect(await open(12042)).toMatchObject(['NetDevInfo', { fromNimbo: true }]);
    await open(9008);
    expect(navigateByName).toHaveBeenLastCalledWith('IpManageShowStatus', expect.objectContaining({ network }));
    const router = named('Villa router');
    const { productType } = router;
    // The page for this alarm takes the serial numbers of switches, so the router passes for one
    // while the alarm is opened. Its type is put back before the checks, so that a failing one
    // doesn't leave the world changed.
    router.productType = 'SWITCH';
    await open(12040);
    router.productType = productType;
    const snooping = expect.objectContaining({ network, isNewSwitchSnList: [sn] });
    expect(navigateByName).toHaveBeenLastCalledWith('DhcpSnooping', snooping);
    // If no switch supports this, its page opens the device's.
    const [, { openDevice }] = jest.mocked(navigateByName).mock.lastCall as [string, { openDevice(): unknown }];
    // The page gets `openDevice` as a parameter and is only a mock here, so the test calls it in
    // the page's place.
    await openDevice();
    expect(navigate).toHaveBeenLastCalledWith(expect.any(String), expect.objectContaining({ fromNimbo: true }));
    // If there is no such page, the device's own opens, and the user is told.
    const say = jest.spyOn(toast, 'showCenterTips').mockImplementation(() => {});
    for (const type of [9008, 12040]) {
      // Only the next call returns false; after that, the mock reports success again.
      jest.mocked(navigateByName).mockReturnValueOnce(false);
      expect(await open(type)).toMatchObject([expect.any(String), { item: { serialNumber: sn } }]);
    }
    // One message for each of the two types.
    expect(say).toHaveBeenCalledTimes(2);
    say.mockRestore();
  });

  test('the alarms of all networks are read in one request, and open their project', async () => {
    raise('cedarlane00001', [{ warnType: 8003, createTime: Date.now() }]);
    visited('cedarlane00001');
    line.mend();
    expect(await getNoticeClassSummary()).toMatchObject([{ id: 'nimboWarn', success: true }]);
    const { data = [] } = await getGlobleNotice(1, 50);
    // The summary and the list together take two requests, however many networks there are.
    expect(line.requests.filter(({ route }) => route.includes('/networks/warnings'))).toHaveLength(2);
    const alarm = ofTypes(data, 8003)[0];
    expect(await press(alarm)).toMatchObject(['NetInfoDetailTabs', { network: { lnid: 'cedarlane00001' } }]);
    configure({ edition: 'homeIntl' });
    // The home edition opens 'Project' without parameters and leaves the network in the store
    // instead. The elements are evaluated in order, so `lastNet` is read after the press.
    expect([await press(alarm), store.getState().app.lastNet]).toMatchObject([['Project'], { lnid: 'cedarlane00001' }]);
    expect(alarm?.delFunc).toBeUndefined();
    // With a group id that belongs to no network, the press still has to end on a page.
    await alarm?.navigateFunc({ ...alarm.data, groupId: -5 });
    expect(navigate).toHaveBeenLastCalledWith('Project');
  });

  test('what was hidden on this phone stays hidden', async () => {
    const network = visited('cedarlane00001', { syncNimboStatus: 'SYNCOK', createTime: Date.now() });
    const report = (force?: boolean) => getAllNotices(force, network, 'remote').then((all) => ofTypes(all, 1000009));
    const [offer] = await report(true);
    expect(offer).toBeDefined();
    await offer?.delFuncLocal?.();
    // This reading isn't forced, so the notice must be gone from the current list too.
    expect(await report()).toEqual([]);
    // The mark is on the stored record, which is why later readings leave the offer out.
    expect(network.isCloseDeliverReportNotice).toBe(true);
  });

  test.each([
    ['READ', 0],
    ['WRITE', 1],
  ])('with the right to %s a shared network, %i reports are offered', async (privilege, count) => {
    // Only the question about the right gets this answer; for other routes the result is undefined
    // and the simulator answers.
    line.fault = ({ route }) => (route.includes('/privilege/state/') ? { code: 0, privilege } : undefined);
    const shared = { ...networkOf(sim, 'oldtowncafe001'), createTime: Date.now() };
    const notices = await getAllNotices(true, { ...shared, syncNimboStatus: 'SYNCOK' }, 'remote');
    expect(ofTypes(notices, 1000009)).toHaveLength(count);
  });

  test('a check that was hidden stays hidden, the next one shows', async () => {
    const network = visited('cedarlane00001');
    const checks = async (createTime: number) => {
      const last = { code: 0, state: 'FINISH', createTime };
      // The answer holds just what the source looks at, so each call of `checks` stands for a last
      // check made at the given time.
      line.fault = ({ route }) => (route.includes('/networkdiagnosis/') ? last : undefined);
      return ofTypes(await getAllNotices(true, network, 'remote'), 1000008);
    };
    const now = Date.now();
    const [check] = await checks(now - 1000);
    expect(await press(check)).toMatchObject(['SmartCheckIndex', { network }]);
    await check?.delFuncLocal?.();
    // The first check has the stored time and stays hidden. The second has a new time and shows.
    // The third is 86,500,000 ms old, 100 seconds more than a day, and is dropped for its age
    // although it was never hidden.
    expect([await checks(now - 1000), await checks(now), await checks(now - 86500000)]).toMatchObject([[], [{}], []]);
  });

  // The first row meets all conditions; each of the others breaks one of them, the edition or the
  // ownership.
  test.each([
    ['domestic', 'default', {}, 1],
    ['international', 'intl', {}, 0],
    ["somebody else's", 'default', { isShared: true }, 0],
  ] as const)('%s network of a home router can be handed over or not', async (_, edition, fields, count) => {
    configure({ edition });
    const masterList = [{ productType: 'WIM' }] as NetworkRecord['masterList'];
    const network = { ...networkOf(sim, 'cedarlane00001'), masterList, ...fields };
    expect(ofTypes(await getAllNotices(true, network, 'remote'), 1006666)).toHaveLength(count);
  });

  test('old firmware on the main device hides its switches, if there is newer', async () => {
    // The generation lands after the 'B': 16 gives 'VU_3.0(1)B16P9…'. `supportPids` names the main
    // device's model, so the firmware fits it.
    const firmware = (generation: number) => ({
      ...{ devType: 'VU', fileName: 'vu.bin', fileSize: 1, supportPids: 'VU32' },
      versionCode: `VU_3.0(1)B${generation}P9, Release(06190000)`,
    });
    // This device runs B15, one generation short of the 16 from which switches can be managed.
    const main = { serialNumber: 'A', productClass: 'VU32', softwareVersion: 'VU_3.0(1)B15P2, Release(06186202)' };
    const masterList = [{ ...main, onlineStatus: 'ON' }] as NetworkRecord['masterList'];
    const network = { ...networkOf(sim, 'maplestreet001'), masterList };
    const found = async (generation: number, extra: object) => {
      store.dispatch(appActions.setDevFirmwareList([firmware(generation)]));
      return ofTypes(await getAllNotices(true, network, 'remote', extra), 2000001).length;
    };
    const state = { reState: { topoType: 'vu' } };
    // B16 is offered. B15P9 is newer than the installed B15P2 but wouldn't help, so it gives no
    // notice. In the third case the state is still a promise, and the source doesn't wait for it.
    expect([await found(16, state), await found(15, state), await found(16, Promise.resolve(state))]).toEqual([
      1, 0, 0,
    ]);
  });
});

describe('on site', () => {
  test('reports new devices, devices of other networks, and offline ones', async () => {
    // The phones must be in the network's own Wi-Fi before `onSite` opens it.
    join('MapleStreet');
    Object.assign(named('Reception'), { status: 'OFF' });
    const network = { ...(await onSite(sim, 'maplestreet001')), skills: ['offlineCheck'] };
    const notices = await getAllNotices(true, network, 'local');
    const conflicts = ofTypes(notices, 1000088);
    // New devices and devices of other networks make two separate notices, with one device in
    // each.
    expect(conflicts.map(({ data }) => (data.devList as unknown[]).length)).toEqual([1, 1]);
    expect(await press(conflicts[0])).toMatchObject(['ConflictList', { network, fromNimbo: false }]);
    const [off] = ofTypes(notices, 1000067);
    expect(off && noticeLine(off.data)).toContain('Reception');
    // Read on site, an offline device opens the page with `localOnly` true; the cloud's alarm
    // opens it with false.
    expect(await press(off)).toMatchObject(['NetOffDevInfo', { localOnly: true }]);
    // It installs firmware that this phone has brought.
    notePhoneUpgrade(network.lnid, named('Reception').serialNumber);
    // A device that is restarting with new firmware is expected to be offline, so it isn't
    // reported.
    expect(ofTypes(await getAllNotices(true, network, 'local'), 1000067)).toEqual([]);
  });

  test('bridges', async () => {
    join('@Tolvar-b6E10');
    // Both are looked up first, since the next line changes the name by which the far one is
    // found.
    const [near, far] = [named('Gatehouse'), named('Crane')];
    Object.assign(far, { networkId: '0', hostName: 'Tolvar' });
    far.documents.radar = { channel: '100', time: '2026-06-01 08:00' };
    const session = await onSite(sim, 'quarrylink0001');
    // The bridge near the phone is the one that is asked, with the token of the session just
    // opened.
    const deviceInfo = { weburl: `http://${near.ip}`, kestroSid: session.kestroUserToken };
    const bridged = { ...session, isBridgeProject: true, deviceInfo };
    const notices = await getAllNotices(true, bridged, 'local');
    expect(notices).toHaveLength(2);
    // The far bridge has the radar record, so its serial number must be in the text, although the
    // phone is connected to the near one.
    expect(ofTypes(notices, 1000089)[0]?.data.warnLog).toContain(far.serialNumber);
    expect(await press(ofTypes(notices, 1000088)[0])).toMatchObject(['ConflictList', { isPyk: true }]);
  });
});
