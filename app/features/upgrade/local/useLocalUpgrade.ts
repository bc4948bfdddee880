import { phoneRun } from '#/core/startRun';
import { useRun } from '#/core/useRun';

/** The key under which the phone brings firmware to the device with that serial number. */
export const localUpgradeKey = (sn: string) => ['deviceUpgrade', sn];

/** How far the phone is with bringing firmware to a device, for screens that only tell of it. */
export const useLocalUpgrade = (sn: string, onEnd: () => void) => {
  const key = localUpgradeKey(sn);
  return useRun(key, () => phoneRun(key), 2000, onEnd).data;
};
