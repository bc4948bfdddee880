import { Unanswered } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { addToNetwork } from '#/features/createNet/addDevice/addToNetwork';
import { type NewDevice, noDevice } from '#/features/createNet/addDevice/NewDevice';
import { startProject } from '#/features/createNet/addDevice/startProject';
import { setWifiFromAfar } from '#/features/createNetDefault/configure/setWifiFromAfar';
import { createHome } from '#/home/setup/configure/createHome';
import { addOnSite } from '#/model/conflict/addOnSite';
import type { ResolveResult } from '#/model/conflict/ConflictDevice';
import { checkConfilct, resolveConflict } from '#/model/conflict/networkConflict';
import { createNewNetwork } from '#/model/create/createNewNetwork';
import { perpareCreateHomeNetData } from '#/model/create/homeDiscovery';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import { isWifiSet, setFirstWifi, type WifiOutcome } from '#/model/create/setFirstWifi';
import { reasonOfStep } from '#/model/create/steps';
import type { NetworkConfigRequest } from '#/model/create/types';
import { syncNetworks } from '#/model/sync/syncNetworks';
import type { Change, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { deviceOf, OFFICE, openNetwork } from './places';

/**
 * Finds the new devices on this Wi-Fi and creates a project from them, with these settings of its Internet lines. A
 * second press goes on in the same session.
 */
const creationOn = (
  wifi: string,
  wanConfigMap: NetworkConfigRequest['wanConfigMap'] = {},
  prepare: (sim: Sim) => void = () => {},
): Change => ({
  wifi,
  open: async (sim) => {
    prepare(sim);
    const foundDevices = await perpareCreateNetData(Urls.kestro, 'pelvo', 'pelvo', wifi, false);
    if (foundDevices.error || foundDevices.isPykDevice || !foundDevices.isNewNetwork)
      throw new Error('Nothing new was found.');
    const { network, kestroSid } = foundDevices;
    const [mainDevice] = network.masterList ?? [];
    if (!mainDevice) throw new Error('There is no main device.');
    const request: NetworkConfigRequest = {
      ...{ networkName: 'Harbour', networkMgrPwd: 'Harbour-2026', wanConfigMap, currentRoute: 1 },
      wanRouteList: network.wan?.wanRouteList,
      isNeedConfigNet: !!Object.keys(wanConfigMap).length,
    };
    return async () => {
      const { code, msg } = await createNewNetwork(
        ...([Urls.kestro, network, mainDevice, 'harbour0001', 1700000000, kestroSid, request] as const),
      );
      if (code !== 0) throw new Error(reasonOfStep(msg) || I18n.t('createNet2.notConfigured'));
    };
  },
  // The bandwidth is written, but doesn't change.
  harmless: /flowctrl is .* instead of nothing/,
});

const fixed = { proto: 'static', ip: '10.1.2.3', mask: '255.255.255.0', gateway: '10.1.2.1', dns: '9.9.9.9' };

/** Gives the gateway a second Internet line, and shares the traffic between both. */
const hasTwoLines = ({ world }: Sim) => {
  const gateway = world.devices.find(({ lanId, productType }) => lanId === 'new' && productType === 'VUX');
  const wan = ['wan', 'wan1'].map((ifname) => ({ proto: 'dhcp', ifname }));
  Object.assign(gateway?.documents ?? {}, {
    network: { wanName: 'wan', wanNum: '2', lanNum: '1', wan, lan: [{ vlanid: '1', ipaddr: '192.168.110.1' }] },
    mllb: { enable: '1', mode: 'weight', policy: 'session', intf_cnt: 2 },
  });
};

/** Makes an access point the main device, though the gateway still leads to the Internet. */
const isLedByAccessPoint = ({ world }: Sim) => {
  const lan = world.lans.find(({ id }) => id === 'new');
  const [gateway, , point] = world.devices.filter(({ lanId }) => lanId === 'new');
  if (!lan || !gateway || !point) throw new Error('The devices are missing.');
  lan.mainSn = point.serialNumber;
  const { ip, role } = gateway;
  Object.assign(gateway, { ip: point.ip, role: point.role });
  Object.assign(point, { ip, role });
};

const wifi = { ssidName: 'Maple', password: 'welcome 2027' };

const throwUnlessJoined = async (outcome: Promise<ResolveResult>) => {
  const { status, msg } = await outcome;
  if (status !== 'SUCCESS') throw new Error(msg);
};

const TUNNEL_PORT = 20101;

const throwUnlessDone = async (outcome: Promise<WifiOutcome>) => {
  const { state, msg } = await outcome;
  if (state !== 'done') throw new Error(msg || I18n.t('createNet2.cannotConfigWiFi'));
};

const point: NewDevice = { ...noDevice, deviceType: 'KIV', deviceModel: 'QK-KIV24', deviceSn: 'G1ADDING00001' };

testEveryCut({
  'a scanned device begins a project': {
    // The simulated cloud makes up details of a device that it doesn't know.
    harmless: /^devices\[KIV24\]\.(mac|radios)/,
    open: async () => () => startProject(point, { name: 'Corner shop', businessType: '' }, 'qrcode'),
  },
  'a scanned device joins a project': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      return () => addToNetwork(network, { ...point, deviceName: 'Attic' }, 'qrcode');
    },
  },
  'a network far away gets its first Wi-Fi, and its country': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      return () => throwUnlessDone(setFirstWifi(network, { ...wifi, country: 'ID' }, true));
    },
  },
  'a network far away gets its first Wi-Fi through its address': {
    password: 'Network-2026',
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      const { serialNumber: sn } = deviceOf(sim, OFFICE, 'VUX');
      sim.world.tunnels.push({
        ...{
          id: TUNNEL_PORT,
          sn,
          targetSn: sn,
          remoteHost: '',
          remotePort: 80,
          remoteService: 'HTTP',
          port: TUNNEL_PORT,
        },
        ...{ since: 0, readyAt: 0, until: Number.MAX_SAFE_INTEGER, failCode: 0, closed: false },
      });
      return () => throwUnlessDone(setWifiFromAfar(network, wifi, `http://10.200.0.1:${TUNNEL_PORT}`));
    },
  },
  'a new network gets its first Wi-Fi': {
    wifi: 'MapleStreet',
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE, false);
      let isAsked = false;
      return async () => {
        if (isAsked && (await isWifiSet(network, wifi))) return;
        const outcome = await setFirstWifi(network, wifi);
        // The user is asked to join it.
        isAsked = outcome.state === 'notJoined';
        if (isAsked) throw new Unanswered();
        await throwUnlessDone(Promise.resolve(outcome));
      };
    },
  },
  'devices of another network are taken over': {
    open: async (sim) => {
      const { nimboGroupId = 0 } = await openNetwork(sim, OFFICE);
      await checkConfilct(nimboGroupId);
      return () => throwUnlessJoined(resolveConflict(nimboGroupId, 'oldbranch00001', 'Branch-2026'));
    },
    // If the answer was lost, the next press says that the devices have joined.
    harmless: /nothing left to add/,
  },
  'devices of another network are taken over on site': {
    wifi: 'MapleStreet',
    open: async (sim) => {
      const { networkName, kestroUserToken: sid } = await openNetwork(sim, OFFICE, false);
      const old = sim.world.devices.find(({ networkId }) => networkId === 'oldbranch00001');
      if (!old) throw new Error('There is no device of another network.');
      const { serialNumber: sn, productClass: deviceType, networkId } = old;
      const into = { sid, networkName, password: 'Network-2026' };
      return () =>
        throwUnlessJoined(addOnSite([{ sn, deviceType, networkId, toNetworkId: OFFICE }], 'Branch-2026', into));
    },
  },
  'a gateway and its access points become a project': creationOn('@Tolvar-m7F3A', { WAN0: fixed }),
  'a gateway with two lines becomes a project with one': creationOn(
    '@Tolvar-m7F3A',
    { WAN0: { proto: 'dhcp' } },
    hasTwoLines,
  ),
  'an access point leads a gateway into a project': creationOn('@Tolvar-m7F3A', { WAN0: fixed }, isLedByAccessPoint),
  'access points become a project': creationOn('@Tolvar-s5C21'),
  'a command-line router becomes a project': creationOn('@Tolvar-m4D7E'),
  'a router becomes a home': {
    // The cloud may learn only with the next synchronisation that it is a home.
    harmless: /sceneType/,
    edition: 'homeIntl',
    account: 'owner@example.com',
    wifi: '@Tolvar-m2B90',
    open: async () => {
      const ssidName = '@Tolvar-m2B90';
      const { network } = await perpareCreateHomeNetData(Urls.kestro, 'pelvo', ssidName, () => {});
      if (!network) throw new Error('Nothing was found.');
      const wifi = { g2WifiName: 'Birch', wifiPassword: 'flat white 7', isSameWfiPsd: false };
      const own = { networkId: 'birch00001', timeStamp: 1700000000 };
      const wishes = { ...wifi, kestroPassword: 'Birch-2027' };
      let isMade = false;
      return async () => {
        // The application synchronises by itself as soon as it can.
        if (isMade) return syncNetworks();
        const { isSyncOK } = await createHome({ ssidName, networkData: network }, wishes, own, () => {});
        isMade = true;
        if (!isSyncOK) throw new Error("It isn't known yet whether the cloud has the home.");
      };
    },
  },
});
