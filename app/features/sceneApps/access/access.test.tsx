import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { type Fault, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { readVlanPools } from '#/model/scene/smart/asking';
import { hasProgramsOf } from '#/model/scene/smart/initSmartScene';
import { inGroup } from '#/model/settings/inGroup';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { useSimulator } from '#/testing/simulator';
import type { Lan, Network } from '../../../../simulator/world';
import { useProgram } from '../useProgram';
import { useSwitchOff } from '../useSwitchOff';
import { readManagedAddresses, usageOf } from './addresses/ranges';
import { endHomeGuests, readHomeGuests } from './guests/homeGuests';
import { sceneGuests } from './guests/sceneGuests';
import VisitorWifi from './guests/VisitorWifi';
import {
  closeTarget,
  deleteTarget,
  faultsOf,
  formOf,
  isTunnelOpen,
  newTarget,
  openTarget,
  readTargets,
  saveTarget,
  type TargetForm,
} from './tunnels/targets';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);
let office: NetworkRecord;

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  office = networkOf(sim, 'maplestreet001');
  const gateway = sim.world.devices.find(({ lanId, productType }) => lanId === 'office' && productType === 'VUX');
  office.gwLayerDevices = [{ serialNumber: gateway?.serialNumber }] as NetworkRecord['gwLayerDevices'];
});
beforeEach(() => line.mend());

describe('a programme', () => {
  const isOpen = () => (store.getState().internet.smartSceneArray[0] as { isOpen: boolean }).isOpen;
  const show = (read: () => Promise<string[]>) =>
    renderHook(() => useProgram(office, ['programme', office.lnid], { read, isInUse: (list) => list.length > 0 }), {
      wrapper: ({ children }: { children: ReactNode }) => (
        <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
      ),
    });
  beforeEach(() =>
    store.dispatch(appActions.setSmartSceneArray([{ key: 'custom_tunnel', isChecked: true, isOpen: true }])),
  );
  afterAll(() => queryClient.clear());

  test('that can’t be read stays in use; an empty one does not', async () => {
    const failed = show(() => Promise.reject(new Error('busy')));
    await waitFor(() => expect(failed.result.current.error).toBeTruthy());
    expect(isOpen()).toBe(true);
    failed.unmount();
    const empty = show(async () => []);
    await waitFor(() => expect(isOpen()).toBe(false));
    empty.unmount();
  });

  test('that has been set up since the last visit is in use', async () => {
    const { result } = show(async () => ['recorder']);
    await waitFor(() => expect(result.current.data).toEqual(['recorder']));
    expect(isOpen()).toBe(true);
  });
});

test('if a programme ends after the user has left its card, the programmes are read again', async () => {
  const { lnid } = office;
  store.dispatch(appActions.setSmartSceneArray([{ key: 'iptv', isOpen: true, lnid, fromNimbo: true }]));
  let finish = () => {};
  const work = () =>
    new Promise<void>((resolve) => {
      finish = resolve;
    });
  const words = { title: 'End it?', message: '' };
  const { result, unmount } = renderHook(() =>
    useSwitchOff({
      network: office,
      fromNimbo: true,
      queryKey: ['tv'],
      ...words,
      endProgram: work,
      showsProgress: false,
    }),
  );
  const showOverlay = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  result.current.askToEnd();
  const [[{ buttons }]] = showOverlay.mock.calls as unknown as [[{ buttons: { onPress?: () => void }[] }]];
  act(() => buttons.at(-1)?.onPress?.());
  unmount();
  expect(hasProgramsOf(office, true)).toBe(true);
  finish();
  await waitFor(() => expect(hasProgramsOf(office, true)).toBe(false));
  showOverlay.mockRestore();
});

test("the guests' Wi-Fi of a scene stays on its card until its VLAN has gone, too", async () => {
  const guests = sceneGuests();
  const guestWifi = await guests.read(office);
  const vlan = Number(guestWifi.initState.vlan);
  const record = guestWifi.networkVlanDhcpList.find(({ vlanId }) => vlanId === vlan);
  if (!record) throw new Error('The guests have no VLAN.');
  await inGroup(office, (groupId) => configSmartSceneVlanInfo(groupId, record));
  const numbers = async () => (await readVlanPools(office, true)).map(({ vlanId }) => vlanId);

  line.fault = ({ method, route }) =>
    method === 'DELETE' && route.includes('vlandhcpconf') ? { code: 9, msg: 'busy' } : undefined;
  await expect(guests.end(office, guestWifi)).rejects.toThrow('busy');
  expect(await guests.read(office)).toBe(guestWifi);
  expect(await numbers()).toContain(vlan);
  line.mend();
  await guests.end(office, guestWifi);
  expect(await guests.read(office)).toMatchObject({ isEdit: false });
  expect(await numbers()).not.toContain(vlan);
});

describe('a device to reach from afar', () => {
  const form = { ...newTarget, name: ' Recorder ', ip: '' };
  const only = async () => {
    const [target, ...otherTunnels] = await readTargets(office);
    expect(otherTunnels).toEqual([]);
    return target as NonNullable<typeof target>;
  };
  beforeAll(() => {
    form.ip = sim.world.clients.find(({ lanId, online }) => lanId === 'office' && online)?.ip ?? '';
  });

  test.each([
    [{ name: ' '.repeat(20) + 'a'.repeat(16) }, undefined],
    [{ name: 'a'.repeat(17) }, 'name'],
    [{ name: '  ' }, 'name'],
    [{ ip: '192.168.1' }, 'ip'],
    [{ port: '2' }, undefined],
    [{ port: '65535' }, undefined],
    [{ port: '1' }, 'port'],
    [{ port: '65536' }, 'port'],
    [{ port: '-80' }, 'port'],
    [{ port: '' }, 'port'],
  ])('%j', (change, fault) => {
    const faults = Object.entries(faultsOf({ ...form, ...change })).filter(([, text]) => text);
    expect(faults.map(([name]) => name)).toEqual(fault ? [fault] : []);
  });

  test('is added once, even if the answer is lost, and keeps what another user changes', async () => {
    line.fault = ({ route }) => (route.includes('upsert') ? 'lost' : undefined);
    await saveTarget(office, form);
    line.mend();
    await saveTarget(office, form);
    const target = await only();
    expect(target).toMatchObject({ name: ' Recorder ', port: 80, icon: 'NVR', type: 'UNKOWN' });
    await saveTarget(office, { ...formOf(target), name: 'Hall' }, target);
    await saveTarget(office, { ...formOf(target), port: '8080' }, target);
    expect(await only()).toMatchObject({ id: target.id, name: 'Hall', port: 8080 });
  });

  test('is added once, even if the user changes the port before an answer has come', async () => {
    const [knownTunnel] = await readTargets(office);
    const tried: TargetForm[] = [];
    let isCut = false;
    line.fault = ({ route }) => {
      if (isCut) return 'cut';
      isCut = route.includes('upsert');
      return isCut ? 'lost' : undefined;
    };
    const other = { ...form, name: 'Till', port: '90' };
    await expect(withShortTimeouts(() => saveTarget(office, other, undefined, tried))).rejects.toThrow();
    line.mend();
    for (const port of ['9090', '90']) {
      await saveTarget(office, { ...other, port }, undefined, tried);
      const added = (await readTargets(office)).filter(({ id }) => id !== knownTunnel?.id);
      expect(added.map(formOf)).toEqual([{ ...other, port }]);
      if (port === '90') await Promise.all(added.map((tunnel) => deleteTarget(office, tunnel)));
    }
  });

  test('keeps what another user has changed, even if the first try is refused', async () => {
    const target = await only();
    const ownForm = { ...formOf(target), name: 'Cellar' };
    const tried: TargetForm[] = [];
    await saveTarget(office, { ...formOf(target), port: '8081' }, target);
    line.fault = ({ route }) => (route.includes('upsert') ? { code: 9, msg: 'busy' } : undefined);
    await expect(saveTarget(office, ownForm, target, tried)).rejects.toThrow('busy');
    line.mend();
    await saveTarget(office, ownForm, target, tried);
    expect(await only()).toMatchObject({ name: 'Cellar', port: 8081 });
  });

  test('is not deleted while its tunnel can’t be closed', async () => {
    const before = await only();
    await openTarget(office, before);
    const open = await only();
    expect(open).toMatchObject({ tunnelStatus: 'ESTABLISHED', vaildTime: 1 });
    line.fault = ({ route }) => (route.includes('destroy') ? { code: 9, msg: 'busy' } : undefined);
    await expect(closeTarget(office, open)).rejects.toThrow('busy');
    line.fault = ({ route }) => (route.includes('custom_terminal/list') ? { code: 0 } : undefined);
    await expect(closeTarget(office, open)).rejects.toThrow(I18n.t('cloudCommon.noList'));
    line.fault = ({ route }) => (route.includes('destroy') ? { code: 9, msg: 'busy' } : undefined);
    // Nor is it deleted if its tunnel looks closed here, but another user has opened it.
    await expect(deleteTarget(office, before)).rejects.toThrow(I18n.t('sceneConfig.deleteNatFailed'));
    expect(isTunnelOpen(await only())).toBe(true);
    line.mend();
    await closeTarget(office, open);
    await openTarget(office, before);
    line.fault = ({ route }) => (route.includes('destroy') ? 'lost' : undefined);
    // The page still has the former tunnel.
    await closeTarget(office, open);
    expect(isTunnelOpen(await only())).toBe(false);
    await deleteTarget(office, open);
    expect(await readTargets(office)).toEqual([]);
    await expect(saveTarget(office, form, open)).rejects.toThrow(I18n.t('sceneConfig.targetGone'));
  });

  test('can’t be added if there are five already', async () => {
    for (const port of ['81', '82', '83', '84', '85']) await saveTarget(office, { ...form, port });
    await expect(saveTarget(office, { ...form, port: '86' })).rejects.toThrow(I18n.t('sceneConfig.devSupportNum'));
  });

  test('can’t be changed by a user who may only look', async () => {
    const [firstTunnel, second] = await readTargets(office);
    if (!firstTunnel || !second) throw new Error('no targets');
    const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
    const { shares } = sim.world.networks.find(({ lnid }) => lnid === office.lnid) as Network;
    shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
    await signIn(guest?.account);
    const shared: NetworkRecord = { ...office, isShared: true, syncNimboStatus: 'SYNCOK' };
    const before = await readTargets(shared);
    await expect(openTarget(shared, second)).rejects.toThrow(I18n.t('common.noPrermission'));
    await expect(closeTarget(shared, firstTunnel)).rejects.toThrow(I18n.t('common.noPrermission'));
    await expect(deleteTarget(shared, firstTunnel)).rejects.toThrow(I18n.t('common.noPrermission'));
    expect(await readTargets(shared)).toEqual(before);
    shares.pop();
    await signIn();
  });
});

test('ranges of addresses show how full they are, even if their pool is gone', async () => {
  const { documents } = sim.world.networks.find(({ lnid }) => lnid === office.lnid) as Network;
  const range = { type: 'STATIC', vlan: 1, netSegment: '192.168.10.1' };
  documents.ipRanges = [
    { ...range, id: 1, startIp: '192.168.10.10', endIp: '192.168.10.109' },
    { ...range, id: 2, startIp: '192.168.99.1', endIp: '192.168.99.10', vlan: 99, netSegment: '192.168.99.1' },
  ];
  const { ranges } = await readManagedAddresses(office);
  expect(ranges).toMatchObject([
    { totalNum: 100, pool: { vlanId: 1, mask: '255.255.255.0' } },
    { totalNum: 10, pool: { desc: '--', vlanId: 99, gwIpAddr: '192.168.99.1' } },
  ]);
  expect(usageOf([{ totalNum: 100, ipUsedCount: 25 }])).toEqual({ used: 25, total: 100, percent: '25.0' });
  line.fault = ({ route }) => (route.includes('ip_segs') ? { code: 9, msg: 'busy' } : undefined);
  await expect(readManagedAddresses(office)).rejects.toThrow('busy');
  line.fault = ({ route }) => (/vlandhcpconf|strict/.test(route) ? { code: 9, msg: 'busy' } : undefined);
  expect(await readManagedAddresses(office)).toMatchObject({ pools: undefined, isLimitNet: undefined });
});

test("a home's guest Wi-Fi shows its VLAN and isolation, and is deleted without the others", async () => {
  const home = { ...networkOf(sim, 'cedarlane00001'), masterList: [{ productType: 'WIM' }] } as NetworkRecord;
  const { lanId } = sim.world.devices.find(({ networkId }) => networkId === home.lnid) ?? {};
  const { documents } = sim.world.lans.find(({ id }) => id === lanId) as Lan;
  const [first] = documents.wireless.ssidList;
  const ssid = (wlanId: string, ssidName: string) => ({ ...first, id: undefined, wlanId, ssidName });
  documents.wireless.ssidList = [ssid('1', 'Home'), ssid('5', 'Garden'), ssid('7', 'Guests_5G'), ssid('8', 'Guests')];
  expect((await readHomeGuests(home, true)).guests.isOpen).toBe(true);
  const isolated: Fault[] = [
    { code: 9, msg: 'busy' },
    { code: 0, list: [1] },
  ];
  for (const facts of ['VLAN 1', `VLAN 1 · ${I18n.t('sceneApply.prohibitLintIntranet')}`]) {
    line.fault = ({ route }) => (/acl.config/.test(route) ? isolated.shift() : undefined);
    queryClient.clear();
    const props = { navigation: {}, toggleLoadingModal: () => {}, updateApplyStatus: () => {} };
    const card = <VisitorWifi {...props} network={home} fromNimbo />;
    render(<QueryClientProvider client={queryClient}>{card}</QueryClientProvider>);
    expect(await screen.findByText(facts, {}, { timeout: 5000 })).toBeTruthy();
    screen.unmount();
  }
  queryClient.clear();
  await endHomeGuests(home, true);
  const names = documents.wireless.ssidList.map(({ ssidName }: { ssidName: string }) => ssidName);
  expect(names).toEqual(['Home', 'Garden']);
});
