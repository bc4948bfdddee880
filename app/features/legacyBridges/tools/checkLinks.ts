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

type Tell = (target: Target, mark: LinkMark) => void;

/** Pings one address after the other. Returns those that don't answer. */
export const checkLinks = async (
  ping: (ip: string) => Promise<boolean>,
  targets: Target[],
  tell: Tell,
  flag: StopFlag,
): Promise<Target[]> => {
  const silent: Target[] = [];
  for (const target of targets) {
    if (flag.stop) break;
    tell(target, 'checking');
    try {
      const answers = await ping(target.ip);
      if (!answers) silent.push(target);
      tell(target, answers ? 'success' : 'fail');
    } catch (error) {
      tell(target, 'waiting');
      throw error;
    }
  }
  return silent;
};
