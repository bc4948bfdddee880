import type { World } from '../world';
import { addDevice, addLan } from './make';

const router = { productType: 'WIM', productClass: 'ZO-K1' };

/**
 * Adds home routers, each at a place of its own: one without a cable, one with a dial-in line, and one that was left
 * behind already set up. Returns the ids of the places.
 */
export const addNewHomeRouters = (world: World): string[] => {
  const unpluggedLan = addLan(world, {
    id: 'new-mesh',
    name: 'Second home router',
    ssids: [{ name: '@Tolvar-m3E51' }],
  });
  const { ports } = addDevice(world, unpluggedLan, router);
  Object.assign(ports.find(({ name }) => name === 'WAN') ?? {}, { up: false, speed: 0 });
  unpluggedLan.internet = false;

  const dialInLan = addLan(world, {
    id: 'new-pppoe',
    name: 'Home router with a dial-in line',
    ssids: [{ name: '@Tolvar-m6C18' }],
  });
  const account = { username: 'linden@isp', password: 'Dial-2026' };
  addDevice(world, dialInLan, router).documents.oldRouter = account;
  Object.assign(dialInLan, { internet: false, line: { dial: 'pppoe', ...account } });

  const oldLan = addLan(world, {
    id: 'left',
    name: 'Router that was left behind',
    ssids: [{ name: 'Linden Street 3', password: 'Linden-2026' }],
  });
  addDevice(world, oldLan, {
    ...router,
    networkId: 'lindenstreet03',
    networkName: 'Linden Street 3',
    password: 'Network-2026',
  });
  return [unpluggedLan.id, dialInLan.id, oldLan.id];
};
