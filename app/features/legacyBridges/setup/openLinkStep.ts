import { push } from '#/core/navigation';
import type { SetupBridge } from './SetupBridge';

/** Offers newer firmware first, with the next step below it. */
export const openLinkStep = ({ mac, sn, deviceType }: SetupBridge, hasFirmware: boolean): void => {
  push('NetBrideConnectStatus', { mac, sn, deviceType });
  if (hasFirmware) push('Upgrade', { mac });
};
