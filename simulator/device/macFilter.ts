import './config';
import type { Doc } from '../world';
import { command } from './webApi';

/** Whoever the new filter keeps out loses the Wi-Fi at once. An entry may be the first three bytes alone. */
command('acConfig.set', 'wirelessMacFilter', ({ world, lan, data }) => {
  const { type = 'deny', macList = [] } = data;
  lan.documents.wirelessMacFilter = structuredClone(data);
  for (const client of world.clients) {
    if (client.lanId !== lan.id || !client.ssid) continue;
    const listed = macList.some(({ mac }: Doc) => client.mac.toLowerCase().startsWith(`${mac}`.toLowerCase()));
    if (listed === (type === 'deny')) client.online = false;
  }
  return { code: 0, result: 'success' };
});
