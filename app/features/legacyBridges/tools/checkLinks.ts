import { isValidIpAddress } from '#/core/helpers/ipv4';
import type { StopFlag } from '#/core/helpers/time';
import type { BridgeDevice } from '../projects/BridgeProject';

export type LinkMark = 'waiting' | 'checking' | 'success' | 'fail' | 'unable';

/** One address of a link. `camera`: 0 is the bridge itself, its cameras count from 1. */
export type Target = { id: string; ip: string; camera: number; bridge: BridgeDevice };

/** Returns the addresses of a bridge and its cameras. */
export const targetsOf = (bridge: BridgeDevice): Target[] =>
  [`${bridge.ip ?? ''}`, ...(bridge.validCameraIP ?? [])].map((ip, camera) => ({
    id: `${bridge.mac} ${camera}`,
    ip,
    camera,
    bridge,
  }));

/** If a bridge's address is unknown, its cameras aren't tested either. */
export const isUnable = ({ ip, bridge }: Target): boolean => !isValidIpAddress(bridge.ip) || !isValidIpAddress(ip);

type OnMark = (target: Target, mark: LinkMark) => void;

/**
 * Pings one address after the other, and tells each result to `onMark`. Returns those that don't answer. Stops early if
 * `stopFlag` says so.
 */
export const checkLinks = async (
  ping: (ip: string) => Promise<boolean>,
  targets: Target[],
  onMark: OnMark,
  stopFlag: StopFlag,
): Promise<Target[]> => {
  const silentTargets: Target[] = [];
  for (const target of targets) {
    if (stopFlag.stop) break;
    onMark(target, 'checking');
    try {
      const answers = await ping(target.ip);
      if (!answers) silentTargets.push(target);
      onMark(target, answers ? 'success' : 'fail');
    } catch (error) {
      onMark(target, 'waiting');
      throw error;
    }
  }
  return silentTargets;
};
