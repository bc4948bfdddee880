import { bareMac } from '#/core/helpers/mac';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { searchTextOf } from '#/core/text/searchTextOf';
import type { StaInfo } from './getStaInfoList';

/** Longer lists of clients can be searched. */
export const MIN_CLIENTS_TO_SEARCH = 12;

/** Returns the clients whose name, address, MAC or Wi-Fi contains what was typed. MACs match in any notation. */
export const searchClients = (list: StaInfo[], fromNimbo: boolean, typed: string): StaInfo[] => {
  const wanted = searchTextOf(typed.trim());
  if (!wanted) return list;
  const digits = bareMac(wanted);
  return list.filter((client) => {
    const { aliasNameShow, ipT, mac } = transformStaInfo(client, fromNimbo);
    const words = [aliasNameShow, ipT, client.ssid ?? ''];
    return words.some((text) => searchTextOf(text).includes(wanted)) || (!!digits && bareMac(mac).includes(digits));
  });
};
