import type { Doc, Lan, SsidEntry, World } from './world';

const bare = (mac: unknown) => `${mac ?? ''}`.toLowerCase().replace(/[^\da-f]/g, '');

/** Tells whether a filter refuses a client. An entry may hold the first three bytes only. */
const refuses = ({ type = 'deny', macList = [] }: Doc, mac: string) => {
  const listed = (macList as Doc[]).some((entry) => bare(mac).startsWith(bare(entry.mac)));
  return type === 'allow' ? !listed : listed;
};

/** Disconnects the clients that a place's filters refuse, and reconnects those that are allowed again. */
export const applyMacFilters = (world: World, lan: Lan) => {
  const { wirelessMacFilter = {}, ssidMacFilter = {}, wireless = {} } = lan.documents;
  lan.documents.keptOut ??= [];
  const before = new Set<string>(lan.documents.keptOut);
  for (const client of world.clients) {
    if (client.lanId !== lan.id || !client.ssid) continue;
    const ssid = (wireless.ssidList as SsidEntry[] | undefined)?.find(({ ssidName }) => ssidName === client.ssid);
    const ownEntry = (ssidMacFilter.list as Doc[] | undefined)?.find(({ wlanId }) => `${wlanId}` === `${ssid?.wlanId}`);
    const isOut = refuses(wirelessMacFilter, client.mac) || (!!ownEntry && refuses(ownEntry, client.mac));
    if (isOut && client.online) {
      client.online = false;
      before.add(client.mac);
    } else if (!isOut && before.delete(client.mac)) {
      Object.assign(client, { online: true, since: world.clock.now() });
    }
  }
  lan.documents.keptOut = [...before];
};
