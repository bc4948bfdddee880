import type { World } from '../world';
import { addDevice, addLan } from './make';

const router = { productType: 'WIM', productClass: 'ZO-K1' };

/** Adds home routers: one without a cable, one with a dial-in line, and one that was left behind already set up. */
export const newHomeRouters = (world: World): string[] => {
  const second = addLan(world, { id: 'new-mesh', name: 'Second home router', ssids: [{ name: '@Tolvar-m3E51' }] });
  const { ports } = addDevice(world, second, router);
  Object.assign(ports.find(({ name }) => name === 'WAN') ?? {}, { up: false, speed: 0 });
  second.internet = false;

  const dialling = addLan(world, {
    id: 'new-pppoe',
    name: 'Home router with a dial-in line',
    ssids: [{ name: '@Tolvar-m6C18' }],
  });
  const account = { username: 'linden@isp', password: 'Dial-2026' };
  addDevice(world, dialling, router).documents.oldRouter = account;
  Object.assign(dialling, { internet: false, line: { dial: 'pppoe', ...account } });

  const remainingLan = addLan(world, {
    id: 'left',
    name: 'Router that was left behind',
    ssids: [{ name: 'Linden Street 3', password: 'Linden-2026' }],
  });
  addDevice(world, remainingLan, {
    ...router,
    networkId: 'lindenstreet03',
    networkName: 'Linden Street 3',
    password: 'Network-2026',
  });
  return [second.id, dialling.id, remainingLan.id];
};
