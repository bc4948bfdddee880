import { type HomeDiscoveryResult, NO_CABLE, NOT_CONNECTED } from '#/model/create/homeDiscovery';
import { isLedBy } from '#/model/devices/leader';

/** The next step of the setup. */
export type NextStep =
  | 'configure'
  /** The provider asks for an account. */
  | 'dialIn'
  /** It is set up already. */
  | 'takeOver'
  | 'plugIn'
  /** It repeats another Wi-Fi, but gets no Internet from it. */
  | 'chooseUpstream'
  | 'askProvider'
  | 'enterPassword'
  /** The device that answers is not a home router. */
  | 'chooseOther'
  /** Only a reset helps. */
  | 'reset';

/** Returns how the setup continues after the search for the router. */
export const nextStepFor = (foundResult: HomeDiscoveryResult): NextStep => {
  if (!foundResult.network) return foundResult.error === 'kestroPasswordError' ? 'enterPassword' : 'reset';
  if (!isLedBy(foundResult.network, 'WIM')) return 'chooseOther';
  const { code, isNewNetwork, dialType } = foundResult;
  if (code === 0) return isNewNetwork ? 'configure' : 'takeOver';
  const isRepeater = foundResult.network.masterList?.[0]?.devMode === 'wirelessBridge';
  if (code === NO_CABLE) return isRepeater ? 'chooseUpstream' : 'plugIn';
  if (code !== NOT_CONNECTED) return 'reset';
  if (dialType === 'pppoe') return 'dialIn';
  return dialType === 'unknown' ? 'askProvider' : 'configure';
};
