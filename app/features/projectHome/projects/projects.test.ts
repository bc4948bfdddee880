import type { ReactElement } from 'react';
import { closeTop } from '#/components/overlay/closeTop';
import { type AlertButton, overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { storedTexts } from '#/core/text/storedTexts';
import { readCheckHistory, saveCheckHistory } from '#/features/diagnostics';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { notePhoneUpgrade } from '#/model/devices/phoneUpgrades';
import { noteRestart, noteSentAway } from '#/model/devices/sentAway';
import { type Fault, type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks, syncShareNetworks } from '#/model/sync/syncNetworks';
import { clearSyncingFlag, setSyncingFlag, syncEnd } from '#/model/sync/syncRun';
import { push } from '#/platform/push';
import { storage } from '#/platform/storage';
import { wifi } from '#/platform/wifi';
import { useSimulator } from '#/testing/simulator';
import { totalCounts } from './deviceTotals';
import { initJPush } from './initJPush';
import { openingOf, openProject } from './openProject';
import { onDeleteItem, onShareItem } from './projectActions';
import { readProjects } from './projectLists';
import { projectState, typeCounts } from './projectState';
import { withRecord } from './withRecord';

const opened: [string, Record<string, unknown>?][] = [];
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...target: [string]) => opened.push(target),
}));

// The components that come along are not drawn here.
jest.mock('react-redux', () => ({}));

const sim = useSimulator({ speed: 20 });
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
beforeEach(async () => {
  configure({ edition: 'intl' });
  opened.length = 0;
  for (const { id } of overlays.list()) overlays.close(id);
  await syncNetworks();
  await syncShareNetworks();
});
afterEach(syncEnd);

const named = (name: string) =>
  networkStore.queryNetwork({ filter: ({ networkName }) => networkName === name })[0] as NetworkRecord;
const inCloud = (name: string) => sim.world.networks.some((network) => network.name === name);

const until = async (done: () => unknown) => {
  for (let tries = 0; !done(); tries++) {
    if (tries > 250) throw new Error('nothing happened');
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
};
type Question = { message?: string; buttons: AlertButton[] };
const question = (): Question | undefined => {
  const entry = overlays.list().at(-1)?.entry;
  if (entry?.kind !== 'element') return entry?.kind === 'alert' ? entry : undefined;
  // Dialogs that a tap beside them closes draw themselves.
  const { props } = entry.render(() => {}) as ReactElement<Question>;
  return props.buttons && props;
};
/** Presses a button of the dialog, once there is one. */
const answer = async (text: string) => {
  await until(question);
  const asked = question();
  const button = asked?.buttons.find((otherButton) => otherButton.text === I18n.t(text));
  overlays.close(overlays.list().at(-1)?.id ?? 0);
  await button?.onPress?.();
  return asked?.message;
};

const devices = [{ productType: 'KIV', iconName: '', onlineCount: 1, offlineCount: 0, totalCount: 1 }];
test.each<[Partial<NetworkRecord>, string]>([
  [{ isBridgeProject: true, isOldVersion: true }, 'legacyBridge'],
  [{ isBridgeProject: true, syncNimboStatus: 'SYNCOK', productTypeCountList: devices }, 'bridge'],
  [{ syncNimboStatus: 'NOSYNC', productTypeCountList: devices }, 'local'],
  [{ syncNimboStatus: 'SYNCERR' }, 'local'],
  [{ syncNimboStatus: 'SYNCOK', productTypeCountList: [] }, 'cloud'],
  [{ syncNimboStatus: 'SYNCOK', productTypeCountList: devices, lnid: 'old_17' }, 'cloud'],
  [{ syncNimboStatus: 'SYNCOK', productTypeCountList: devices }, 'choose'],
])('%j opens: %s', (record, expected) => {
  expect(openingOf({ lnid: 'a', ...record })).toBe(expected);
});

test('each project is in one tab, and those that wait for the cloud come first', async () => {
  await networkStore.createNetwork({ lnid: 'new', networkName: 'New', createTime: 1, syncNimboStatus: 'SYNCERR' });
  await networkStore.createNetwork({ lnid: 'theirs', nimboUserId: 'somebody else', syncNimboStatus: 'NOSYNC' });
  const { own, shared } = readProjects();
  expect(own[0]?.networkName).toBe('New');
  expect(own).toHaveLength(6);
  expect(shared.map(({ networkName }) => networkName)).toEqual(['Old Town Café']);
  await networkStore.batchDeleteNetworks([{ lnid: 'new' }, { lnid: 'theirs' }]);
});

test('the totals below the list match its rows', () => {
  const { own, shared } = readProjects();
  const all = [...own, ...shared];
  const rows = all.flatMap(typeCounts).filter(({ key }) => key !== 'PYK');
  const sum = (kind: string, field: 'online' | 'total') =>
    rows.reduce((count, row) => count + (row.key === kind ? (row[field] ?? 0) : 0), 0);
  const totals = totalCounts(all);
  expect(totals.map(({ key }) => key).sort()).toEqual([...new Set(rows.map(({ key }) => key))].sort());
  for (const { key, online, total } of totals) {
    expect([key, online, total]).toEqual([key, sum(key, 'online'), sum(key, 'total')]);
  }
});

test('a state that is too old is not shown', async () => {
  const villa = named('Cedar Lane Villa');
  const shown = (now?: number) => [projectState(villa, now).word, projectState(villa, now).line];
  expect(shown()).not.toContain(I18n.t('projectV2.stateUnknown'));
  const unknown = I18n.t('projectV2.stateUnknown');
  expect(shown(Date.now() + 2.1 * 3600000)).toEqual([unknown, I18n.t('projectV2.syncedHours', { num: 2 })]);

  store.dispatch(appActions.clearAccount());
  expect(shown()).toEqual([unknown, I18n.t('projectV2.syncedNow')]);
  const { line } = projectState({ ...villa, syncNimboTime: undefined });
  expect(line).toBe(I18n.t('projectV2.syncTimeUnknown'));
  expect([...typeCounts(villa), ...totalCounts([villa])].filter(({ total }) => total !== undefined)).toEqual([]);
  await signIn();
});

test('a message about a project is gone from its card once it is no longer true', () => {
  const villa = named('Cedar Lane Villa');
  const empty = { ...villa, productTypeCountList: [] };
  const noDevices = I18n.t('utils.cannotFindAnyDev');
  expect(projectState(empty).line).toBe(noDevices);
  // As the last synchronisation has stored it, when the project was still empty.
  expect(projectState({ ...villa, syncMsg: noDevices }).line).toBe(I18n.t('projectV2.syncedNow'));
});

test('devices are not called offline while they restart or install firmware by the user’s order, others are', () => {
  const projectOf = (lnid: string, offlineCount = 1, onlineCount = 0) => {
    const counts = { onlineCount, offlineCount, totalCount: onlineCount + offlineCount };
    const productTypeCountList = [{ productType: 'VUX', iconName: '', ...counts }];
    return { ...named('Cedar Lane Villa'), lnid, productTypeCountList };
  };
  const stateOf = (...project: Parameters<typeof projectOf>) => projectState(projectOf(...project));
  notePhoneUpgrade('updated', 'SN');
  expect(stateOf('other').word).toBe(I18n.t('projectV2.offline'));
  expect(stateOf('updated').word).toBe(I18n.t('projectV2.updating'));
  expect(stateOf('updated', 2, 3).line).toBe(I18n.t('projectV2.someOffline', { num: 1 }));
  for (const what of ['restarting', 'updating'] as const) {
    noteSentAway(projectOf(what, 0, 4), what);
    expect([stateOf(what, 4, 0).word, stateOf(what, 2, 2).word]).toEqual(Array(2).fill(I18n.t(`projectV2.${what}`)));
    expect(stateOf(what, 0, 4).word).toBe(I18n.t('projectV2.online'));
    const other = `${what} without one`;
    noteSentAway(projectOf(other, 1, 3), what);
    expect([stateOf(other, 4, 0).line, stateOf(other, 3, 1).line]).toEqual(
      Array(2).fill(I18n.t('projectV2.someOffline', { num: 1 })),
    );
    expect(stateOf(other, 4, 0).word).toBe(I18n.t(`projectV2.${what}`));
  }
  // A restart during an update.
  noteSentAway(projectOf('both', 1, 3), 'updating');
  noteSentAway(projectOf('both', 3, 1), 'restarting');
  expect(stateOf('both', 4, 0).line).toBe(I18n.t('projectV2.someOffline', { num: 1 }));
  // A single device. Another one has been offline before, and is again the only one once the first is back.
  noteRestart(projectOf('one', 1, 3), { serialNumber: 'SN', onlineStatus: 'ON' } as DeviceRecord);
  expect([stateOf('one', 1, 3).line, stateOf('one', 2, 2).line]).toEqual(
    Array(2).fill(I18n.t('projectV2.someOffline', { num: 1 })),
  );
  noteRestart(projectOf('offline', 1, 3), { serialNumber: 'SN2', onlineStatus: 'OFF' } as DeviceRecord);
  expect(stateOf('offline', 1, 3).word).toBe(I18n.t('projectV2.restarting'));
});

test('a new project counts as refused only when the cloud was asked', () => {
  const wordOf = (syncErrorMsg: string) => projectState({ lnid: 'new', syncNimboStatus: 'SYNCERR', syncErrorMsg }).word;
  expect(wordOf('bound to another account')).toBe(I18n.t('projectV2.syncFailed'));
  const unasked = storedTexts['common.failedForNow'].map(wordOf);
  expect(new Set(unasked)).toEqual(new Set([I18n.t('projectV2.notSynced')]));
});

test('a bridge that answers is opened through the cloud, one that is offline on site', async () => {
  const bridge = named('Quarry camera link');
  openProject(bridge);
  await until(() => opened.length);
  openProject({ ...bridge, onlineBridge: 0 });
  await until(() => opened.length === 2);
  expect(opened).toMatchObject([
    ['BridgeNetworkDetail', { fromNimbo: true }],
    ['BridgeNetworkDetail', { fromNimbo: false }],
  ]);
  // Its owner has ended the sharing: the cloud lets nobody else in.
  openProject({ ...bridge, lnid: 'ended', tenantId: 1 });
  const told = () => overlays.list().flatMap(({ entry }) => (entry.kind === 'toast' ? [entry.text] : []));
  await until(() => told().length);
  expect(told()).toEqual([I18n.t('projectV2.noLongerShared', { name: bridge.networkName })]);
  expect(opened).toHaveLength(2);
  // If the login has ended, the page says so.
  store.dispatch(appActions.clearAccount());
  openProject(bridge);
  await until(() => opened.length === 3);
  expect(opened[2]).toMatchObject(['BridgeNetworkDetail', { fromNimbo: true }]);
  await signIn();
});

test('on a bridge’s Wi-Fi, a project without devices can be opened as one of bridges', async () => {
  jest.spyOn(wifi, 'getSSID').mockResolvedValueOnce('@Tolvar-b6E10');
  openProject({ ...named('Quarry camera link'), isBridgeProject: undefined, productTypeCountList: [] });
  await until(() => overlays.list().length);
  const entry = overlays.list()[0]?.entry;
  const sheet = entry?.kind === 'element' && entry.render(() => {});
  (sheet as ReactElement<{ children: ReactElement<{ onSite: () => void }> }>).props.children.props.onSite();
  expect(opened).toMatchObject([['BridgeNetworkDetail', { fromNimbo: false, isMixNet: false }]]);
});

test('a press on a row waits for its whole record, and the last of several presses counts', async () => {
  const { lnid } = named('Quarry camera link');
  const worked: NetworkRecord[] = [];
  const press = withRecord((project) => worked.push(project));
  await Promise.all([press(named('Cedar Lane Villa')), press({ lnid })]);
  expect(worked).toEqual([named('Quarry camera link')]);
});

test('each login registers the account for push messages again', () => {
  const setAlias = jest.spyOn(push, 'setAlias');
  for (const account of ['a@example.com', undefined, 'a@example.com']) initJPush(account);
  expect(setAlias.mock.calls).toEqual(Array(2).fill([{ sequence: 0, alias: 'a@example.com' }]));
});

test('a shared network that was handed over since opens with its new owner', async () => {
  const cafe = Object.assign(named('Old Town Café'), { productTypeCountList: [] });
  const owner = sim.world.accounts.find(({ email }) => email === 'owner@example.com');
  Object.assign(sim.world.networks.find(({ lnid }) => lnid === cafe.lnid) ?? {}, { tenantId: owner?.defaultTenantId });
  openProject(cafe);
  await until(() => opened.length);
  expect(opened).toMatchObject([['NetInfoDetailTabs', { network: { tenantId: owner?.defaultTenantId } }]]);
});

test('a network that may only be read says so before it opens', async () => {
  const cafe = { ...named('Old Town Café'), productTypeCountList: [] };
  for (const share of sim.world.networks.find(({ lnid }) => lnid === cafe.lnid)?.shares ?? []) share.privilege = 'READ';
  openProject(cafe);
  await until(question);
  closeTop();
  openProject(cafe);
  expect(await answer('common.gotit')).toBe(I18n.t('projectV2.onlyReadSharedProject'));
  await until(() => opened.length);
  expect(opened).toMatchObject([['NetInfoDetailTabs', { fromNimbo: true, localOnly: false }]]);
});

test('only the user’s own projects in the cloud can be shared', async () => {
  await onShareItem(named('Old Town Café'));
  await onShareItem({ lnid: 'a', syncNimboStatus: 'NOSYNC' });
  const told = overlays.list().map(({ entry }) => (entry.kind === 'alert' ? entry.message : ''));
  expect(told).toEqual([I18n.t('projectV2.onlyShareSelfNet'), I18n.t('projectV2.shareNetErrText')]);
  await onShareItem(named('Cedar Lane Villa'));
  expect(opened).toMatchObject([['NetShareIndex', { fromNimbo: true }]]);
});

test('in the domestic edition a synchronisation removes a project from the cloud; its check report goes at once', async () => {
  configure({ edition: 'default' });
  const villa = named('Cedar Lane Villa');
  for (const lnid of [villa.lnid, 'other']) await saveCheckHistory(lnid, { network: 'é' });
  const underWay = setSyncingFlag();
  onDeleteItem(villa);
  expect(await answer('projectV2.resoluteNot')).toBe(I18n.t('projectV2.reserveConfTip3'));
  expect(readProjects().own).not.toContain(villa);
  expect(villa.syncNimboStatus).toBe('DELETE');
  expect([await readCheckHistory(villa.lnid), await readCheckHistory('other')]).toEqual([undefined, { network: 'é' }]);
  clearSyncingFlag(underWay);
  await until(() => !inCloud('Cedar Lane Villa'));

  const created = await networkStore.createNetwork({ lnid: 'only here', syncNimboStatus: 'NOSYNC' });
  onDeleteItem(created);
  await answer('projectV2.resoluteNot');
  expect(networkStore.queryNetwork()).not.toContain(created);

  // The project would be there again after a restart.
  const remainingNetwork = await networkStore.createNetwork({
    lnid: 'left',
    networkName: 'Left',
    syncNimboStatus: 'NOSYNC',
  });
  jest.spyOn(console, 'error').mockImplementation(() => {});
  const full = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('disk full'));
  onDeleteItem(remainingNetwork);
  await answer('projectV2.resoluteNot');
  full.mockRestore();
  expect(await answer('common.confirm')).toBe(I18n.t('projectV2.notForgotten', { name: 'Left' }));

  // The user has made the same project on another phone. This one has found its devices, but not read the list since.
  const [model] = structuredClone(sim.world.networks);
  if (model) sim.world.networks.push({ ...model, lnid: 'elsewhere', name: 'Elsewhere', groupId: 90000 });
  onDeleteItem(await networkStore.createNetwork({ lnid: 'elsewhere', syncNimboStatus: 'NOSYNC' }));
  await answer('projectV2.resoluteNot');
  await until(() => named('Elsewhere'));
  expect(inCloud('Elsewhere')).toBeTruthy();
});

const refusal = { code: 5001, msg: 'busy' };
test.each([
  ['Maple Street Office', 'projectV2.delete'],
  ['Old Town Café', 'projectV2.resoluteNot'],
])('%s leaves the list once the cloud has deleted it, even if the answer is lost', async (name, act) => {
  const before = JSON.stringify(sim.world.networks);
  const attempt = async (fault: typeof line.fault) => {
    line.fault = fault;
    onDeleteItem(named(name));
    await withShortTimeouts(() => answer(act));
    line.mend();
    return [!!named(name), question()?.message];
  };
  const isDrop = ({ method }: SentRequest) => method === 'DELETE';
  const reason = I18n.t('projectV2.deleteFailReason', { msgEn: refusal.msg });
  expect(await attempt((request) => (isDrop(request) ? refusal : undefined))).toEqual([true, reason]);
  // Loses the answer to the deletion. Later requests get the fault `after`.
  const silence = (after: Fault) => {
    let isLost = false;
    return (request: SentRequest) => {
      if (isLost) return after;
      isLost = isDrop(request);
      return isLost ? 'lost' : undefined;
    };
  };
  expect(await attempt(silence('cut'))).toEqual([true, I18n.t('common.notSeenYet')]);
  expect(await attempt(() => undefined)).toEqual([false, undefined]);

  sim.world.networks.splice(0, Number.POSITIVE_INFINITY, ...JSON.parse(before));
  await syncNetworks();
  await syncShareNetworks();
  let isLost = false;
  const once = (request: SentRequest) => {
    if (isLost || !isDrop(request)) return undefined;
    isLost = true;
    return 'lost' as const;
  };
  expect(await attempt(once)).toEqual([false, undefined]);
});
