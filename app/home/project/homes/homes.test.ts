import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { phoneStorage } from '#/core/storage/phoneStorage';
import { openVault } from '#/core/storage/secrets';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { readZone } from '#/model/clients/routerZone';
import { keepOnlyPassword, storeUnfinishedProject } from '#/model/create/unfinishedProjects';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { shareProject } from '#/model/share/shareProject';
import { signIn } from '#/model/signIn.fixture';
import { createNetworkStore } from '#/model/store/createNetworkStore';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { clipboard } from '#/platform/clipboard';
import { useSimulator } from '#/testing/simulator';
import type { Network } from '../../../../simulator/world';
import { chooseHome, currentOf } from './currentHome';
import { prepareHome } from './prepareHome';
import { explainOtherNetworks, readHomes } from './readHomes';
import { readRates } from './readRates';
import { showSharedHome } from './showSharedHome';

const sim = useSimulator({ speed: 20 });
const line = useFaultyLine(sim);

const homeNamed = (name: string) => readHomes().find(({ networkName }) => networkName === name) as NetworkRecord;

beforeAll(async () => {
  configure({ edition: 'homeIntl' });
  await signIn('owner@example.com');
  await syncNetworks();
});
beforeEach(() => line.mend());

test('a home has a home router or nothing yet, and is the user’s; the newest comes first', async () => {
  const home = { syncNimboStatus: 'SYNCOK', nimboUserId: 'owner@example.com', createTime: 1 } as const;
  const office = [{ productType: 'KIV', onlineCount: 1, offlineCount: 0, totalCount: 1, iconName: '' }];
  const otherNetworks: NetworkRecord[] = [
    { ...home, lnid: 'office', networkName: 'Office', productTypeCountList: office },
    { ...home, lnid: 'waiting', syncNimboStatus: 'NOSYNC' },
    { ...home, lnid: 'linden', syncNimboStatus: 'NOSYNC', mainProductType: 'WIM', networkName: 'Linden, just set up' },
    { ...home, lnid: 'removed', syncNimboStatus: 'DELETE' },
    { ...home, lnid: 'neighbour', nimboUserId: 'neighbour@example.com' },
  ];
  for (const network of otherNetworks) await networkStore.createNetwork(network);
  expect(readHomes().map(({ networkName }) => networkName)).toEqual([
    'Birch Road 7',
    'Garden Street 3',
    'Mill Lane 12',
    'Lake cabin',
    'Linden, just set up',
  ]);
  expect(explainOtherNetworks()).toBe(I18n.t('netShare.notHome', { name: 'Office' }));
  await networkStore.createNetwork({ ...home, lnid: 'hotel', productTypeCountList: office });
  expect(explainOtherNetworks()).toBe(I18n.t('netShare.notHomes'));
  await networkStore.batchDeleteNetworks([...otherNetworks, { lnid: 'hotel' }]);
  expect(explainOtherNetworks()).toBeUndefined();
});

test('a user who takes over a network that is no home is told why it is not shown', async () => {
  const shared = { syncNimboStatus: 'SYNCOK', nimboUserId: 'owner@example.com', isShared: true } as const;
  const office = [{ productType: 'KIV', onlineCount: 1, offlineCount: 0, totalCount: 1, iconName: '' }];
  const shownMessages = () => overlays.list().flatMap(({ entry }) => (entry.kind === 'alert' ? entry.message : []));
  const knownIds = new Set(networkStore.queryNetwork().map(({ lnid }) => lnid));
  await showSharedHome(() => networkStore.createNetwork({ ...shared, lnid: 'cabin' }), { networkName: '', knownIds });
  expect([shownMessages(), currentOf(readHomes())?.lnid]).toEqual([[], 'cabin']);
  const hotel = { ...shared, lnid: 'hotel', networkName: 'Hotel', productTypeCountList: office };
  knownIds.add('cabin');
  await showSharedHome(() => networkStore.createNetwork(hotel), { networkName: 'Hotel', knownIds });
  expect(shownMessages()).toEqual([I18n.t('netShare.notHome', { name: 'Hotel' })]);
  await networkStore.batchDeleteNetworks([{ lnid: 'cabin' }, { lnid: 'hotel' }]);
});

test('a user is shown the home that he has accepted, even if the phone finds it first or knows it already', async () => {
  const house = sim.world.networks.find(({ lnid }) => lnid === 'milllane000012') as Network;
  house.shares = [];
  await syncNetworks();
  expect(homeNamed('Mill Lane 12')).toBeUndefined();
  line.fault = ({ route }) => (/share.import/.test(route) ? () => syncNetworks() : undefined);
  const offer = { groupId: house.groupId, operation: 1, expiredAt: 2147483647000 };
  for (const code of ['LANE2345', 'LANE2346']) {
    chooseHome(homeNamed('Birch Road 7'));
    sim.world.documents.offers = [{ ...offer, code }];
    await clipboard.setString(`「Mill Lane 12」 〔${code}〕 ‹anna@example.com›`);
    await shareProject((accepted) => showSharedHome(() => syncNetworks(), accepted));
    for (const { id, entry } of overlays.list()) {
      overlays.close(id);
      if (entry.kind === 'alert') entry.buttons.at(-1)?.onPress?.();
    }
    // While it is added, a message says so.
    while (overlays.list().length) await commonDelay(20);
    expect(currentOf(readHomes())?.networkName).toBe('Mill Lane 12');
  }
});

test('the state of a home’s devices is known before the rest, then whether the home may be changed', async () => {
  const home = homeNamed('Birch Road 7');
  let early: unknown;
  const state = await prepareHome(home, () => {
    early = { devices: home.deviceList?.length, wifi: home.ssidList };
  });
  expect(early).toEqual({ devices: 2, wifi: undefined });
  expect(state.isReadOnly).toBe(false);
  expect(home).toMatchObject({ onlineCount: 2, privilegeMode: 'WRITE', fromNimbo: true });
  expect(home.ssidList?.length).toBeGreaterThan(2);
  // After a restart without Internet, the phone still knows the home's Wi-Fis.
  const started = createNetworkStore(phoneStorage, openVault);
  await started.loading;
  const [keptNetwork] = started.queryNetwork({ filter: ({ lnid }) => lnid === home.lnid });
  expect(keptNetwork?.ssidList?.map(({ ssidName }) => ssidName)).toContain('BirchRoad7');
  expect(await prepareHome(homeNamed('Mill Lane 12'))).toMatchObject({ isReadOnly: true });
});

test('a home has its router’s time zone, or else the cloud’s, and none until the router has answered', async () => {
  const home = homeNamed('Birch Road 7');
  const lan = sim.world.lans.find(({ id }) => id === 'home');
  const group = sim.world.networks.find(({ lnid }) => lnid === home.lnid);
  const setZone = (networkId: string, zonename: string) =>
    Object.assign(lan?.documents ?? {}, { timezone: { networkId, zonename, configId: '1' } });
  const readAnew = async () => {
    queryClient.clear();
    await readZone(home);
    Object.assign(group ?? {}, { timezone: 'GMT+05:00' });
    await syncNetworks();
    return homeNamed('Birch Road 7').timezone;
  };
  line.fault = ({ route }) => (route.includes('/execcli') ? 'cut' : undefined);
  await expect(readAnew()).rejects.toThrow();
  line.mend();
  setZone('0', 'Asia/Shanghai');
  expect(await readAnew()).toBe('GMT+05:00');
  // The router isn't needed again for the cloud's time zone.
  line.fault = ({ route }) => (route.includes('/execcli') ? 'cut' : undefined);
  expect(await readAnew()).toBe('GMT+05:00');
  line.mend();
  setZone(home.lnid, 'America/Lima');
  expect(await readAnew()).toBe('America/Lima');
});

test('a home that the cloud has reported gets the password that the phone has given its router', async () => {
  const home = homeNamed('Birch Road 7');
  const note = { mainDeviceSn: 'QKWIM00001329', networkId: home.lnid, networkName: 'Birch', isFixed: false };
  await storeUnfinishedProject({ ...note, networkMgrPwd: 'Birch-2027' });
  await prepareHome(home);
  expect(home.kestroPassword).toBeUndefined();
  await keepOnlyPassword(note.mainDeviceSn);
  await prepareHome(home);
  expect(home.kestroPassword).toBe('Birch-2027');
  await networkStore.updateNetwork({ lnid: home.lnid, kestroPassword: 'Birch-2028' });
  await prepareHome(home);
  expect(home.kestroPassword).toBe('Birch-2028');
  // Signing out deletes the password. The first one must not come back: it is no longer right.
  await networkStore.updateNetwork({ lnid: home.lnid, kestroPassword: undefined });
  await prepareHome(home);
  expect(home.kestroPassword).toBeUndefined();
});

test('a home is shown without its Wi-Fis, but not without its devices', async () => {
  const home = homeNamed('Garden Street 3');
  line.fault = ({ route }) => (route.includes('/wifi') ? { code: 1, msg: 'busy' } : undefined);
  expect(await prepareHome(home)).toEqual({ isReadOnly: false });
  line.fault = ({ route }) => (route.includes('/device/list') ? { code: 1, msg: 'busy' } : undefined);
  store.dispatch(appActions.clearCloudDeviceList());
  await expect(prepareHome(home)).rejects.toThrow();
  // If nothing answers, the error doesn't blame the router.
  line.fault = () => 'cut';
  await expect(prepareHome(homeNamed('Mill Lane 12'))).rejects.toThrow(I18n.t('common.noAccess'));
});

test('the traffic of all lines is added up; a router that doesn’t answer is an error, not zero traffic', async () => {
  const home = homeNamed('Birch Road 7');
  const answer = (status: string) => ({
    code: 0,
    webCliEchoList: [
      {
        status,
        cliResponseList: [
          {
            command: `dev_sta get -m flow ' {"func":"interface_info"}' `,
            rsp: { data: { wan: { up: '100', down: '300' }, wan1: { up: '20', down: '30' } } },
          },
        ],
      },
    ],
  });
  const isRelay = (route: string) => route.includes('/execcli');
  line.fault = ({ route }) => (isRelay(route) ? answer('FINISH') : undefined);
  expect(await readRates(home, 'QKWIM00001329')).toEqual({ up: 120, down: 330 });
  line.fault = ({ route }) => (isRelay(route) ? answer('EXECUTING') : undefined);
  await expect(readRates(home, 'QKWIM00001329')).rejects.toThrow();
});
