import { useRead } from '#/core/useRead';
import { getAccessType, readCurrentSsid, readJoinedPoint } from '#/services/device/phoneWifi';

export const WEAK_SIGNAL_DBM = -70;

/** Returns the key of the text for a signal. */
export const signalClass = (dbm?: number) => {
  if (dbm === undefined) return 'speedTest.unknownSignal';
  if (dbm < WEAK_SIGNAL_DBM) return 'speedTest.weak';
  if (dbm <= -60) return 'speedTest.general';
  return dbm < -50 ? 'speedTest.strong' : 'speedTest.veryStrong';
};

export type WifiFacts = { ssidName: string; rss?: number; accessType: string };

/** Reads the phone's Wi-Fi regularly while the screen is in front. */
export const useWifiFacts = () =>
  useRead(
    ['speedTest', 'wifi'],
    async (): Promise<WifiFacts> => ({
      ssidName: await readCurrentSsid(),
      rss: (await readJoinedPoint()).signal,
      accessType: await getAccessType().catch(() => ''),
    }),
    3000,
  );
