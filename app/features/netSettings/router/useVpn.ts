import { useRead } from '#/core/useRead';
import { remoteAccessKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isVpnOn, readVpnConfig } from '#/model/vpn/remoteAccess';

/** The settings of the router's VPN while it is on. Only the cloud tells them. */
export const useVpn = (network: NetworkRecord) => {
  const { data } = useRead(remoteAccessKey(network, 'config'), () => readVpnConfig(network, true));
  return data && isVpnOn(data) ? data : undefined;
};
