import { ipToLong } from '#/core/helpers/ipv4';
import { checkTolvarPorductByOui } from '#/core/helpers/mac';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import type { WanLanConfig } from '#/services/device/wanLan';

/** Whether the address belongs to one of the gateway's own networks. Returns true until these are known. */
const isInside = (ip: string, config?: WanLanConfig) =>
  !config?.lan?.length ||
  config.lan.some(({ ipaddr = '', netmask = '' }) => {
    const mask = ipToLong(netmask);
    return (ipToLong(ip) & mask) === (ipToLong(ipaddr) & mask);
  });

/** Returns the gateway's clients, without the maker's own devices. */
export const clientsOf = <Client extends StaInfo>(list: Client[], sn: string, config?: WanLanConfig): Client[] =>
  list.filter((client) => {
    const { mac, userIp, ip = '' } = client;
    return !checkTolvarPorductByOui(mac) && (!client.sn || client.sn === sn || isInside(userIp || ip, config));
  });
