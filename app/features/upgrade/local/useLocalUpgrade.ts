import { phoneRun } from '#/core/startRun';
import { useRun } from '#/core/useRun';

/** The key under which the phone brings firmware to the device with that serial number. */
export const localUpgradeKey = (sn: string) => ['deviceUpgrade', sn];

/** The progress of an upgrade from the phone, for screens that only mention it. */
export const useLocalUpgrade = (sn: string, onEnd: () => void) => {
  const key = localUpgradeKey(sn);
  return useRun(key, () => phoneRun(key), 2000, onEnd).data;
};
