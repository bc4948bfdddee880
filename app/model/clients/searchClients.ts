import { bareMac } from '#/core/helpers/mac';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { folded } from '#/core/text/folded';
import type { StaInfo } from './getStaInfoList';

/** From so many clients on one looks for them by name. */
export const MANY = 12;

/** Those whose name, address, MAC or Wi-Fi holds what was typed; MACs in whatever notation. */
export const searchClients = (list: StaInfo[], fromNimbo: boolean, typed: string): StaInfo[] => {
  const wanted = folded(typed.trim());
  if (!wanted) return list;
  const digits = bareMac(wanted);
  return list.filter((client) => {
    const { aliasNameShow, ipT, mac } = transformStaInfo(client, fromNimbo);
    const words = [aliasNameShow, ipT, client.ssid ?? ''];
    return words.some((text) => folded(text).includes(wanted)) || (!!digits && bareMac(mac).includes(digits));
  });
};
