import type { Doc, Lan, SsidEntry, World } from './world';

const bareMacOf = (mac: unknown) => `${mac ?? ''}`.toLowerCase().replace(/[^\da-f]/g, '');

/** Tells whether a filter refuses a client. An entry may hold the first three bytes only. */
const isRefused = ({ type = 'deny', macList = [] }: Doc, mac: string) => {
  const isListed = (macList as Doc[]).some((entry) => bareMacOf(mac).startsWith(bareMacOf(entry.mac)));
  return type === 'allow' ? !isListed : isListed;
};

/**
 * Disconnects the clients that a place's MAC filters keep off its Wi-Fis, and reconnects those that are allowed again.
 */
export const applyMacFilters = (world: World, lan: Lan) => {
  const { wirelessMacFilter = {}, ssidMacFilter = {}, wireless = {} } = lan.documents;
  lan.documents.keptOut ??= [];
  const keptOutMacs = new Set<string>(lan.documents.keptOut);
  for (const client of world.clients) {
    if (client.lanId !== lan.id || !client.ssid) continue;
    const ssid = (wireless.ssidList as SsidEntry[] | undefined)?.find(({ ssidName }) => ssidName === client.ssid);
    const ssidFilter = (ssidMacFilter.list as Doc[] | undefined)?.find(
      ({ wlanId }) => `${wlanId}` === `${ssid?.wlanId}`,
    );
    const isKeptOut = isRefused(wirelessMacFilter, client.mac) || (!!ssidFilter && isRefused(ssidFilter, client.mac));
    if (isKeptOut && client.online) {
      client.online = false;
      keptOutMacs.add(client.mac);
    } else if (!isKeptOut && keptOutMacs.delete(client.mac)) {
      Object.assign(client, { online: true, since: world.clock.now() });
    }
  }
  lan.documents.keptOut = [...keptOutMacs];
};
