import {
  closeTarget,
  deleteTarget,
  openTarget,
  readTargets,
  saveTarget,
} from '#/features/sceneApps/access/tunnels/targets';
import { changeRoutes, endRoutes, readPolicyPlan } from '#/features/sceneApps/lines/policy/policyRoutes';
import type { World } from '../../../simulator/world';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, openNetwork } from './places';

const DEPOT = 'twinrivers0001';

/** Opens the depot, and lets its office and warehouse use only the first line. */
const openRoutes = async (sim: Sim) => {
  const network = await openNetwork(sim, DEPOT);
  const { segments, lines } = await readPolicyPlan(network);
  const [, office, warehouse] = segments;
  if (!office || !warehouse) throw new Error('The depot has too few ranges.');
  await changeRoutes(network, [
    { segment: office, line: lines[0] },
    { segment: warehouse, line: lines[0] },
  ]);
  return { network, office, lines };
};

const colleagueAddsRoute = (world: World) => {
  const depot = world.networks.find(({ lnid }) => lnid === DEPOT);
  const address = { lanIp: '192.168.99.1', lanMask: '255.255.255.0', lanDesc: 'His' };
  depot?.documents.policyRoutes.push({ ...address, wanAlias: 'WAN', wanIp: '10.0.0.1' });
};

/** Opens the hotel, and adds a device to the list for remote access. */
const openTargets = async (sim: Sim) => {
  const network = await openNetwork(sim, HOTEL);
  await saveTarget(network, { name: 'Cash desk', icon: 'NVR', ip: '192.168.110.66', port: '80' });
  const [target] = await readTargets(network);
  if (!target) throw new Error('The device was not added.');
  return { network, target };
};

testEveryCut({
  'the office takes the other Internet line': {
    site: 'twoLines',
    keepsOld: true,
    open: async (sim) => {
      const { network, office, lines } = await openRoutes(sim);
      return () => changeRoutes(network, [{ segment: office, line: lines[1] }]);
    },
    colleague: colleagueAddsRoute,
  },
  'no range has an Internet line of its own any more': {
    site: 'twoLines',
    open: async (sim) => {
      const { network } = await openRoutes(sim);
      return () => endRoutes(network);
    },
  },
  'a device is listed to be reached from outside': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => saveTarget(network, { name: 'Cash desk', icon: 'NVR', ip: '192.168.110.66', port: '80' });
    },
  },
  'a device is opened to the outside': {
    open: async (sim) => {
      const { network, target } = await openTargets(sim);
      return () => openTarget(network, target);
    },
  },
  'a device is closed to the outside': {
    open: async (sim) => {
      const { network, target } = await openTargets(sim);
      await openTarget(network, target);
      return () => closeTarget(network, target);
    },
  },
  'a device that is open to the outside is deleted from the list': {
    open: async (sim) => {
      const { network, target } = await openTargets(sim);
      await openTarget(network, target);
      return () => deleteTarget(network, target);
    },
  },
});
