import { Urls } from '#/core/constants/Urls';
import { setDevicePower } from '#/home/base/radioPower';
import { setBlockedForAll } from '#/home/devices/client/useBlock';
import {
  allowApps,
  blockWebsite,
  endGuard,
  renameGuarded,
  setTemporaryAccess,
  startGuard,
} from '#/home/guard/changeGuard';
import { closeScene } from '#/home/scene/closeScene';
import { clearAllHealth, setHealthTimes } from '#/home/scene/health/healthTimes';
import { createHome } from '#/home/setup/configure/createHome';
import { withUpstream } from '#/home/setup/configure/newWifi';
import { takeOverRouter } from '#/home/setup/find/takeOverRouter';
import { findPairable, pair } from '#/home/setup/mesh/pairing';
import { type AclStaInfo, readGuarded } from '#/model/clients/aclClients';
import { perpareCreateHomeNetData } from '#/model/create/homeDiscovery';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { kestroLogin } from '#/services/device/login';
import type { HeardWifi } from '#/services/device/repeater';
import type { Button, Change, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { openNetwork } from './places';

const atHome = { edition: 'homeIntl', account: 'owner@example.com' } as const;

const openHome = async (sim: Sim) => {
  const home = await openNetwork(sim, 'birchroad00007');
  const { deviceList = [] } = home;
  return { ...home, masterList: deviceList.slice(0, 1), mainDeviceSn: deviceList[0]?.serialNumber };
};

/** A child's tablet, with limits or without. */
const openTablet = async (sim: Sim, isGuarded: boolean) => {
  const home = await openHome(sim);
  const { mac = '', parentSn: sn = '' } = sim.world.clients.find(({ name }) => name === "Leo's tablet") ?? {};
  const client: AclStaInfo = { mac, sn, onlineStatus: 'ON', name: "Leo's tablet" };
  if (!isGuarded) return { home, client };
  await startGuard(home, client);
  const [guarded = client] = await readGuarded(home, [client]);
  return { home, client: guarded };
};

const guarded = (act: (home: NetworkRecord, client: AclStaInfo) => Promise<unknown>): Change => ({
  ...atHome,
  open: async (sim): Promise<Button> => {
    const { home, client } = await openTablet(sim, true);
    return () => act(home, client);
  },
});

const evening = { mon: [['06:00', '22:00']], sun: [['08:00', '21:30']] } satisfies Parameters<typeof setHealthTimes>[2];

testEveryCut({
  'a child gets limits': {
    ...atHome,
    open: async (sim) => {
      const { home, client } = await openTablet(sim, false);
      return () => startGuard(home, client);
    },
    // Storing the name that is shown while the tablet is offline may fail.
    harmless: /aliases/,
  },
  'a child is free of limits': guarded(endGuard),
  'a child is offline for half an hour': guarded((home, client) => setTemporaryAccess(home, client, { minutes: 30 })),
  'a child may play no more games': guarded((home, client) => allowApps(home, client, '网络游戏', false)),
  'a child may not open a website': guarded((home, client) => blockWebsite(home, client, 'play.example.com', true)),
  'a child gets another name': guarded((home, client) => renameGuarded(home, client, 'Leo')),
  "the home's Wi-Fi gets quiet hours": {
    ...atHome,
    open: async (sim) => {
      const home = await openHome(sim);
      return () => setHealthTimes(home, 0, evening);
    },
  },
  "the home's quiet hours end": {
    ...atHome,
    open: async (sim) => {
      const home = await openHome(sim);
      await setHealthTimes(home, 0, evening);
      await setHealthTimes(home, 1, evening);
      return () => clearAllHealth(home);
    },
  },
  "the home's Wi-Fi gets weaker": {
    ...atHome,
    open: async (sim) => {
      const home = await openHome(sim);
      return async () => {
        if (await setDevicePower(0, home)) throw new Error('It could not be set');
      };
    },
  },
  'a home gets another router': {
    edition: 'homeIntl',
    account: 'owner@example.com',
    wifi: 'BirchRoad7',
    open: async (sim) => {
      const door = { host: Urls.kestro, sid: await kestroLogin('admin', 'Network-2026', 0, { stop: false }) };
      const { routers } = await findPairable(door);
      const home = { ...networkOf(sim, 'birchroad00007'), mainDeviceUrl: door.host, kestroUserToken: door.sid };
      return () => atMainDevice(home, (host, sid) => pair({ host, sid }, routers.slice(0, 1)));
    },
  },
  'a new router becomes a home': {
    ...atHome,
    wifi: '@Tolvar-m2B90',
    // The cloud gets the missing records with the next synchronisation.
    harmless: /^networks/,
    open: async () => {
      const ssidName = '@Tolvar-m2B90';
      const { network } = await perpareCreateHomeNetData(Urls.kestro, 'pelvo', ssidName, () => {});
      if (!network) throw new Error('Nothing new was found.');
      const wishes = { g2WifiName: 'Linden', wifiPassword: 'Linden-2027', isSameWfiPsd: true, kestroPassword: '' };
      const ids = { networkId: 'linden0001', timeStamp: 1700000000 };
      return () => createHome({ ssidName, networkData: network }, wishes, ids, () => {});
    },
  },
  'a router that was left behind becomes a home': {
    ...atHome,
    wifi: 'Linden Street 3',
    // The cloud gets the missing records with the next synchronisation.
    harmless: /^networks/,
    open: async () => {
      const ssidName = 'Linden Street 3';
      const { network } = await perpareCreateHomeNetData(Urls.kestro, 'Network-2026', ssidName, () => {});
      if (!network) throw new Error('Nothing was found.');
      return () => takeOverRouter(network, ssidName, { stop: false });
    },
  },
  'a home takes its Internet from another Wi-Fi': {
    ...atHome,
    wifi: 'BirchRoad7',
    open: async (sim) => {
      const ssidName = 'BirchRoad7';
      const curNetWork = await networkStore.createNetwork(await openHome(sim));
      const { network } = await perpareCreateHomeNetData(Urls.kestro, 'Network-2026', ssidName, () => {});
      if (!network) throw new Error('Nothing was found.');
      const upstream = { ssid: 'CedarLane', authMode: 'WPA2PSK', type: '5G', rssi: -50, channel: '36' } as HeardWifi;
      const blank = { g2WifiName: '', wifiPassword: '', isSameWfiPsd: true, kestroPassword: '' };
      const wishes = { ...withUpstream(blank, upstream), wifiPassword: 'Cedar-2026' };
      const plan = { ssidName, networkData: network, isRepeaterConfig: true, isCreateAtcurNet: true, curNetWork };
      return () => createHome(plan, wishes, { networkId: curNetWork.lnid, timeStamp: 1700000000 }, () => {});
    },
  },
  'two phones are kept off the home': {
    ...atHome,
    open: async (sim) => {
      const home = await openHome(sim);
      const macs = sim.world.clients.filter(({ lanId }) => lanId === 'home').map(({ mac }) => mac);
      return () =>
        setBlockedForAll(
          home,
          macs.slice(0, 2).map((mac) => ({ mac, name: mac })),
          true,
        );
    },
  },
  "the children's limits all end": guarded((home) => closeScene(home, 'online_guard')),
});
