import { bareMac } from '#/core/helpers/mac';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { searchTextOf } from '#/core/text/searchTextOf';
import type { StaInfo } from './getStaInfoList';

/** Longer lists of clients can be searched. */
export const MIN_CLIENTS_TO_SEARCH = 12;

/** Returns the clients whose name, address, MAC or Wi-Fi contains what was typed. MACs match in any notation. */
export const searchClients = (list: StaInfo[], fromNimbo: boolean, typedText: string): StaInfo[] => {
  const searchText = searchTextOf(typedText.trim());
  if (!searchText) return list;
  const digits = bareMac(searchText);
  return list.filter((client) => {
    const { aliasNameShow, ipT, mac } = transformStaInfo(client, fromNimbo);
    const texts = [aliasNameShow, ipT, client.ssid ?? ''];
    return texts.some((text) => searchTextOf(text).includes(searchText)) || (!!digits && bareMac(mac).includes(digits));
  });
};
