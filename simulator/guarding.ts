import { dottedMacOf } from './cloudWorld';
import { isWithin, routerTimeOf } from './hours';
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

const isAbout =
  ({ mac }: Client) =>
  (entry: Doc) =>
    dottedMacOf(`${entry.mac}`) === dottedMacOf(mac);

/** Returns the guards of a network. Ends disconnections whose time is over. */
export const guardsOf = (world: World, network: { documents: Doc }): Doc[] => {
  network.documents.guards ??= [];
  for (const guard of network.documents.guards as Doc[]) {
    if (guard.disconnect && guard.disconnectUntil < world.clock.now()) guard.disconnect = 0;
  }
  return network.documents.guards;
};

/**
 * Returns a function that tells whether the router of a place keeps a client off the Internet now, because of an access
 * rule or a guard (the limits for a child's device). The client stays on the Wi-Fi.
 */
export const prepareCutOffTest = (world: World, lanId: string) => {
  const lan = world.lans.find(({ id }) => id === lanId);
  const router = world.devices.find(({ serialNumber }) => serialNumber === lan?.mainSn);
  const network = world.networks.find(({ lnid }) => lnid === router?.networkId);
  const guards = network ? guardsOf(world, network) : [];
  const allRules: Doc[] = lan?.documents.accessCtrl?.list ?? [];
  return (client: Client): boolean => {
    const guard = guards.find(isAbout(client));
    // The child's limits are paused.
    if (guard?.pause) return false;
    if (guard?.disconnect) return true;
    const rules = allRules.filter(isAbout(client));
    // The time in another zone is slow to work out, and a site may have thousands of clients.
    if (!rules.length) return false;
    const now = routerTimeOf(world, lan);
    const activeRules = rules.filter((rule) => isActive(rule, now));
    if (activeRules.some(({ type, target }) => type === 'single' && target === 'ACCEPT')) return false;
    return activeRules.some(({ target }) => target === 'REJECT');
  };
};

export const isCutOff = (world: World, client: Client): boolean => prepareCutOffTest(world, client.lanId)(client);
