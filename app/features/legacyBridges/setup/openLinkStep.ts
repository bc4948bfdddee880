import { push } from '#/core/navigation';
import type { SetupBridge } from './SetupBridge';

/** Newer firmware is offered first. Whoever doesn't want it now finds the next step below. */
export const openLinkStep = ({ mac, sn, deviceType }: SetupBridge, hasFirmware: boolean): void => {
  push('NetBrideConnectStatus', { mac, sn, deviceType });
  if (hasFirmware) push('Upgrade', { mac });
};
