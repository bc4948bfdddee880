import { dotted } from './cloudWorld';
import { isWithin, routerClock } from './hours';
import type { Client, Doc, World } from './world';

// When a home's router keeps clients off the Internet: by a child's guard, or by access rules.

/** Time plans that cover whole days, by name. */
const wholeDays: Record<string, (day: number) => boolean> = {
  所有时段: () => true,
  工作日: (day) => day > 0 && day < 6,
  周末: (day) => day === 0 || day === 6,
};

const isActive = ({ tmngtName, time = {} }: Doc, now: Date): boolean =>
  wholeDays[tmngtName]?.(now.getDay()) ?? isWithin(time, now);

const isOf =
  ({ mac }: Client) =>
  (row: Doc) =>
    dotted(`${row.mac}`) === dotted(mac);

/** Returns the guards of a network. Ends disconnections whose time is over. */
export const guardsOf = (world: World, network: { documents: Doc }): Doc[] => {
  network.documents.guards ??= [];
  for (const guard of network.documents.guards as Doc[]) {
    if (guard.disconnect && guard.disconnectUntil < world.clock.now()) guard.disconnect = 0;
  }
  return network.documents.guards;
};

/** Returns a function that tells whether the router of a place keeps a client off the Internet now. It stays on the Wi-Fi. */
export const cutOffAt = (world: World, lanId: string) => {
  const lan = world.lans.find(({ id }) => id === lanId);
  const main = world.devices.find(({ serialNumber }) => serialNumber === lan?.mainSn);
  const network = world.networks.find(({ lnid }) => lnid === main?.networkId);
  const guards = network ? guardsOf(world, network) : [];
  const allRules: Doc[] = lan?.documents.accessCtrl?.list ?? [];
  return (client: Client): boolean => {
    const guard = guards.find(isOf(client));
    if (guard?.pause) return false;
    if (guard?.disconnect) return true;
    const rules = allRules.filter(isOf(client));
    // The time in another zone is slow to work out, and a site may have thousands of clients.
    if (!rules.length) return false;
    const now = routerClock(world, lan);
    const active = rules.filter((rule) => isActive(rule, now));
    if (active.some(({ type, target }) => type === 'single' && target === 'ACCEPT')) return false;
    return active.some(({ target }) => target === 'REJECT');
  };
};

export const isCutOff = (world: World, client: Client): boolean => cutOffAt(world, client.lanId)(client);
