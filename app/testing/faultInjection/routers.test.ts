import { changedLans, editCurrentLans } from '#/features/netSettings/router/lanEdits';
import { changedLines, editCurrentLines, entryOf, hasEntries } from '#/features/netSettings/router/lineEdits';
import { changeRouter, readRouterLines } from '#/features/netSettings/router/routerLines';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configKovLanNetwork, configKovNetwork } from '#/model/wan/kovLines';
import { wifiFindAndConnect } from '#/services/device/phoneWifi';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';

const CLINIC = 'riverside00001';

/** Opens the clinic's command-line router, with the phone on its Wi-Fi. */
const openRouter = async (sim: Sim) => {
  const devices = sim.world.devices.filter(({ lanId }) => lanId === 'clinic');
  const router = devices.find(({ productType }) => productType === 'GATEWAY');
  if (!router) throw new Error('The clinic has no router.');
  const { serialNumber, ip: localIp, productClass, productType } = router;
  const gwLayerDevices = [{ serialNumber, localIp, productClass, productType }] as NetworkRecord['gwLayerDevices'];
  const mainDeviceSn = devices.find(({ role }) => role === 'master')?.serialNumber;
  const network = { ...networkOf(sim, CLINIC), kestroPassword: 'Network-2026', gwLayerDevices, mainDeviceSn };
  await wifiFindAndConnect('Riverside', 'River-2026');
  const lines = await readRouterLines(network);
  if (!lines) throw new Error('The router tells nothing.');
  return { network, lines };
};

/**
 * Opens the addresses of a command-line router. The button gives the router another address, and finds out by itself
 * whether that was done already.
 */
const openLanAddress = async (sim: Sim, ip: string) => {
  const { network, lines } = await openRouter(sim);
  const { lan, router } = lines;
  const changedLanConfigs = changedLans(lines, { LAN0: { name: `${lan[0]?.name}`, ip, mask: '255.255.255.0' } });
  return () => {
    let lanConfigMap = changedLanConfigs;
    return changeRouter(
      network,
      router,
      (current) => {
        lanConfigMap = editCurrentLans(current.lan, lan, changedLanConfigs);
        return configKovLanNetwork(router, { lanConfigMap });
      },
      (current) => !Object.keys(changedLans(current, lanConfigMap)).length,
      ip,
    );
  };
};

testEveryCut({
  'a command-line router moves to another address': {
    open: (sim) => openLanAddress(sim, '192.168.88.1'),
    // The user is told to check.
    harmless: /see whether it has moved/,
  },
  "a command-line router's Internet line gets a fixed address": {
    open: async (sim) => {
      const { network, lines } = await openRouter(sim);
      const { wan, router } = lines;
      const entries = Object.fromEntries(wan.map((line) => [line.name, entryOf(line)]));
      const fixed = { proto: 'static', ip: '10.9.9.2', mask: '255.255.255.0', gateway: '10.9.9.1', dns: '9.9.9.9' };
      const name = wan[0]?.name ?? '';
      const changed = changedLines(lines, { ...entries, [name]: { ...entries[name], ...fixed } });
      return () => {
        let wanConfigMap = changed;
        return changeRouter(
          network,
          router,
          (current) => {
            wanConfigMap = editCurrentLines(current.wan, wan, changed);
            return configKovNetwork(router, { wanConfigMap, wanRouteList: [{ wan, expand: false }] });
          },
          (current) => hasEntries(current, wanConfigMap),
        );
      };
    },
  },
});
