import { dotted } from './cloudWorld';
import { isWithin, routerClock } from './hours';
import type { Client, Doc, World } from './world';

// What a home's router lets the children's devices do.

/** The groups of whole days that need no times of their own. */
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

/** The guards of a network; one whose minutes without Internet are over is back on. */
export const guardsOf = (world: World, network: { documents: Doc }): Doc[] => {
  network.documents.guards ??= [];
  for (const guard of network.documents.guards as Doc[]) {
    if (guard.disconnect && guard.disconnectUntil < world.clock.now()) guard.disconnect = 0;
  }
  return network.documents.guards;
};

/** Tells of the clients at a place whether its router keeps them off the Internet now. They stay on the Wi-Fi in any case. */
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
    // Another zone's time takes long to tell, and a site may have thousands of clients.
    if (!rules.length) return false;
    const now = routerClock(world, lan);
    const active = rules.filter((rule) => isActive(rule, now));
    if (active.some(({ type, target }) => type === 'single' && target === 'ACCEPT')) return false;
    return active.some(({ target }) => target === 'REJECT');
  };
};

export const isCutOff = (world: World, client: Client): boolean => cutOffAt(world, client.lanId)(client);
