import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { vpnRouterOf } from '#/model/vpn/remoteAccess';

/** Reports what the user does with the VPN of a network's router. */
export const trackVpn = (
  network: NetworkRecord,
  event: EventRecord<object | null>,
  fields?: object,
  extra?: object,
): void => {
  const gateWay = vpnRouterOf(network);
  trackEvent(event, { productClass: gateWay.productClass, ...fields }, { gateWay, ...extra });
};

/** Marks events of the set-up's last step. */
export const fromLastStep = (network: NetworkRecord) => ({ network, fromWhere: '首次配置完成页' });
