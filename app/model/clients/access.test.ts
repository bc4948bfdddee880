import { poll } from '#/core/helpers/poll';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';
import { useSimulator } from '#/testing/simulator';
import type { Lan } from '../../../simulator/world';
import { getAclStaInfoList } from './aclClients';
import { deleteAccessCtrlByMac, getAccessCtrlInCheck, setAclOneKeyAllow, setAclOneKeyBlokenNet } from './aclDocument';
import {
  ALWAYS,
  clockAt,
  currentAccessOf,
  forMatAclRule,
  isNowAcl,
  newRule,
  timesOf,
  today,
  WORKDAYS,
} from './aclRules';
import { saveRules } from './saveRules';

const rule = (time: AccessCtrlRule['time'], more: Partial<AccessCtrlRule> = {}) =>
  ({ ...newRule({ mac: 'aa:bb:cc:00:00:01', type: 'cycle', time }), ...more }) as AccessCtrlRule;
const at = (text: string) => new Date(`2026-12-${text}:00`);

describe('the times of a rule', () => {
  test.each<[string, AccessCtrlRule['time'], object]>([
    [
      'the same on two days',
      { mon: [['08:00', '12:00']], tue: [['08:00', '12:00']] },
      { showStartTime: '08:00', showEndTime: '12:00', isOverDay: false, selectWeekDay: ['mon', 'tue'] },
    ],
    [
      'past midnight',
      { mon: [['22:00', '23:59']], tue: [['00:00', '07:00']] },
      { showStartTime: '22:00', showEndTime: '07:00', isOverDay: true, selectWeekDay: ['mon'] },
    ],
  ])('are shown: %s', (_, time, shownRule) => {
    expect(forMatAclRule(rule(time))).toMatchObject({ isValid: true, rule: shownRule });
  });

  test.each<[string, AccessCtrlRule['time']]>([
    [
      'two ranges a day',
      {
        mon: [
          ['08:00', '12:00'],
          ['14:00', '18:00'],
        ],
      },
    ],
    ['one start with two ends', { mon: [['08:00', '12:00']], tue: [['08:00', '13:00']] }],
    ['no time at all', {}],
  ])("are not valid if these screens can't show them: %s", (_, time) => {
    expect(forMatAclRule(rule(time)).isValid).toBe(false);
  });

  test('past midnight on neighbouring days are kept, and shown as they were entered', () => {
    const time = timesOf(['mon', 'sun'], '22:00', '06:00');
    expect(time).toEqual({
      mon: [
        ['00:00', '06:00'],
        ['22:00', '23:59'],
      ],
      tue: [['00:00', '06:00']],
      sun: [['22:00', '23:59']],
    });
    expect(forMatAclRule(rule(time)).rule).toMatchObject({ selectWeekDay: ['mon', 'sun'], showStartTime: '22:00' });
  });

  test('tell whether a client is blocked now; a permission for today comes first', () => {
    const workdays = rule(undefined, { tmngtName: WORKDAYS });
    // The 23rd is a Wednesday.
    expect([at('23T03:00'), at('26T03:00')].map((now) => isNowAcl(workdays, now))).toEqual([true, false]);
    const night = rule(timesOf(['tue'], '22:00', '06:00'));
    expect([at('23T06:00'), at('23T06:01')].map((now) => isNowAcl(night, now))).toEqual([true, false]);
    const leave = rule(timesOf(['wed'], '05:00', '23:59'), { type: 'single', target: 'ACCEPT' });
    expect(currentAccessOf({ ruleList: [leave] }, at('23T05:30'))).toBe('free');
    expect(currentAccessOf({ ruleList: [night, leave] }, at('23T04:30'))).toBe('resting');
    expect(currentAccessOf({ ruleList: [night, leave] }, at('23T05:30'))).toBe('free');
  });
});

describe('the rules of a network', () => {
  const sim = useSimulator({ speed: 50 });
  const line = useFaultyLine(sim);
  let network: NetworkRecord;
  let lan: Lan;
  const stored = (): AccessCtrlRule[] => lan.documents.accessCtrl?.list ?? [];
  const [tablet, till] = ['a45e.6000.0001', 'a45e.6000.0002'] as const;

  beforeAll(async () => {
    jest.spyOn(console, 'log').mockImplementation(() => {});
    jest.spyOn(console, 'debug').mockImplementation(() => {});
    await signIn();
    network = networkOf(sim, 'harborview0001');
    lan = sim.world.lans.find(({ id }) => id === 'hotel') as Lan;
  });
  beforeEach(() => {
    lan.documents.accessCtrl = undefined;
    store.dispatch(appActions.clearCloudStaList());
  });

  test('changes made at once are all kept, and a new rule for today replaces only the last one', async () => {
    const weekly = newRule({ mac: tablet, type: 'cycle', tmngtName: ALWAYS });
    const add = (otherRule: AccessCtrlRule) => saveRules({ network, fromNimbo: true, newRule: otherRule });
    await withShortTimeouts(async () => {
      await Promise.all([add(weekly), add(newRule({ mac: till, type: 'cycle', tmngtName: WORKDAYS }))]);
      await setAclOneKeyBlokenNet(network, tablet, 0);
      await setAclOneKeyAllow(network, tablet);
    });
    expect(stored()).toMatchObject([
      { mac: 'a4:5e:60:00:00:01', tmngtName: ALWAYS },
      { mac: 'a4:5e:60:00:00:02' },
      { mac: 'a4:5e:60:00:00:01', type: 'single', target: 'ACCEPT' },
    ]);
    expect(await getAccessCtrlInCheck(network, [till], true)).toMatchObject({
      isValid: true,
      ruleList: [{ mac: till }],
    });
    await withShortTimeouts(() => deleteAccessCtrlByMac(network, tablet.toUpperCase(), true));
    expect(stored()).toMatchObject([{ mac: 'a4:5e:60:00:00:02' }]);
  });

  test('go by the router’s clock, not by the cloud’s', async () => {
    // It is another day there.
    const zonename = new Date().getUTCHours() < 12 ? 'Pacific/Pago_Pago' : 'Pacific/Kiritimati';
    const timezone = { networkId: network.lnid, zonename };
    Object.assign(lan.documents, { timezone });
    const networkWithRouter = { ...network, mainDeviceSn: lan.mainSn, timezone: 'UTC' };
    await withShortTimeouts(() => setAclOneKeyAllow(networkWithRouter, tablet));
    expect(Object.keys(stored()[0]?.time ?? {})).toEqual([today(clockAt(zonename))]);
  });

  test('are read without waiting for a silent router, which is asked once', async () => {
    queryClient.clear();
    const networkWithRouter = { ...network, mainDeviceSn: lan.mainSn };
    let silence = (_: 'cut') => {};
    const silent = new Promise<'cut'>((resolve) => {
      silence = resolve;
    });
    line.fault = ({ route }) => (route.includes('/execcli') ? silent : undefined);
    const countRouterRequests = () => line.requests.filter(({ route }) => route.includes('/execcli')).length;
    const add = newRule({ mac: till, type: 'cycle', tmngtName: ALWAYS });
    await withShortTimeouts(() => saveRules({ network, fromNimbo: true, newRule: add }));
    const read = () => getAccessCtrlInCheck(networkWithRouter, [till], true);
    expect(await read()).toMatchObject({ success: true, ruleList: [{ mac: till }] });
    silence('cut');
    await poll(
      async () => queryClient.isFetching(),
      (count) => !count,
      { every: 20, tries: 200 },
    );
    const before = countRouterRequests();
    await read();
    expect([before > 0, countRouterRequests()]).toEqual([true, before]);
    line.mend();
  });

  test("are written once even if answers get lost, and don't overwrite a colleague's changes", async () => {
    const target = { network, fromNimbo: true };
    const save = (change: object) => withShortTimeouts(() => saveRules({ ...target, ...change }));
    const twice = async (change: object) => {
      line.fault = ({ method }) => (method === 'PUT' ? 'lost' : undefined);
      await save(change);
      line.mend();
      await save(change);
    };
    const nights = newRule({ mac: tablet, type: 'cycle', time: timesOf(['mon'], '22:00', '06:00') });
    await twice({ newRule: nights });
    const later = newRule({ mac: tablet, type: 'cycle', time: timesOf(['mon'], '23:00', '06:00') });
    await twice({ newRule: later, removedRule: nights });
    expect(stored().map(({ ruleName }) => ruleName)).toEqual([later.ruleName]);
    const workdays = () => newRule({ mac: tablet, type: 'cycle', tmngtName: WORKDAYS });
    await save({ newRule: workdays() });
    await save({ newRule: workdays() });
    expect(stored()).toHaveLength(2);

    await expect(save({ newRule: workdays(), removedRule: nights })).rejects.toThrow('Somebody else');
    expect(stored()).toHaveLength(2);

    // The colleague's rule in its place has another name, so it isn't deleted.
    await expect(save({ removedRule: nights })).rejects.toThrow('Somebody else');
    expect(stored()).toHaveLength(2);

    // The line breaks after the deletion has arrived.
    const earlierSave = {};
    let isSent = false;
    line.fault = ({ method }) => {
      if (isSent) return 'cut';
      isSent = method === 'PUT';
      return isSent ? 'lost' : undefined;
    };
    await expect(save({ removedRule: later, earlierSave })).rejects.toThrow();
    line.mend();
    await save({ removedRule: later, earlierSave });
    expect(stored()).toHaveLength(1);
  });

  test('that two users add alike are stored once', async () => {
    const bedtime = (days: Parameters<typeof timesOf>[0]) =>
      newRule({ mac: tablet, type: 'cycle', time: timesOf(days, '20:00', '07:00') });
    const [his, hers, otherRule] = [bedtime(['mon', 'tue']), bedtime(['mon', 'tue']), bedtime(['mon'])] as const;
    for (const add of [his, hers, otherRule])
      await withShortTimeouts(() => saveRules({ network, fromNimbo: true, newRule: add }));
    expect(stored().map(({ ruleName }) => ruleName)).toEqual([hers.ruleName, otherRule.ruleName]);
  });

  test('are read again when the answer lacks them, and are not written over', async () => {
    const keptRule = newRule({ mac: till, type: 'cycle', tmngtName: ALWAYS });
    lan.documents.accessCtrl = { list: [keptRule] };
    let reads = 0;
    line.fault = ({ method, route }) =>
      method === 'POST' && /accessCtrl$/.test(route) && reads++ % 2 === 0 ? { code: 0, info: {} } : undefined;
    expect((await getAccessCtrlInCheck(network)).ruleList).toHaveLength(1);
    expect(await withShortTimeouts(() => setAclOneKeyAllow(network, tablet))).toMatchObject({ success: true });
    line.mend();
    expect(stored()).toMatchObject([{ ruleName: keptRule.ruleName }, { type: 'single' }]);
  });

  test('mark the clients; those that are away follow with their makers', async () => {
    const onlineClient = sim.world.clients.find(({ lanId, online }) => lanId === 'hotel' && online);
    const offlineClient = sim.world.clients.find(({ lanId, online }) => lanId === 'hotel' && !online);
    const router = sim.world.devices.find(({ networkId }) => networkId === network.lnid);
    const masterList = [{ serialNumber: router?.serialNumber, onlineStatus: 'ON', softwareVersion: 'RG_1.40' }];
    const site = { ...network, masterList } as unknown as NetworkRecord;
    const macs = [onlineClient?.mac ?? '', offlineClient?.mac ?? 'a4:5e:60:00:00:09'];
    lan.documents.accessCtrl = { list: macs.map((mac) => newRule({ mac, type: 'cycle', tmngtName: ALWAYS })) };
    const { success, staList = [] } = await getAclStaInfoList(site, true);
    expect(success).toBe(true);
    expect(staList.filter(({ isConfigAcl }) => isConfigAcl)).toMatchObject([
      { onlineStatus: 'ON', guardInfo: { ruleList: [{ tmngtName: ALWAYS }] }, isNewGuard: false },
      { onlineStatus: 'OFF' },
    ]);
    expect(staList.at(-1)?.onlineStatus).toBe('OFF');

    // Newer gateways keep a list of guarded clients.
    const group = sim.world.networks.find(({ lnid }) => lnid === network.lnid);
    if (group) group.documents.guards = [{ mac: macs[0], sn: 'G1', pause: 0, disconnect: 0, auditPolicy: { id: 7 } }];
    const nowInSeconds = Math.floor(Date.now() / 1000);
    const groupList = [
      { name: 'Video', last: nowInSeconds - 400 },
      { name: 'Games', last: nowInSeconds - 200 },
    ];
    if (router) router.documents.appUsage = [{ mac: macs[0], time: 'today', online: 900, groupList }];
    masterList[0] = { ...masterList[0], softwareVersion: 'AP_3.0(1)B61P01' } as never;
    const guarded = await getAclStaInfoList(site, true);
    expect(guarded.staList?.filter(({ isNewGuard }) => isNewGuard)).toMatchObject([
      { nowAppGroup: 'Games', guardInfo: { auditPolicy: { id: 7 }, ruleList: [{ tmngtName: ALWAYS }] } },
      { guardInfo: { isFalseGuard: true } },
    ]);
  });
});
