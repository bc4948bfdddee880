import type { InterfereScanEntry } from '#/components/chart/interferenceCurves';

/** Returns the Wi-Fis that the phone heard, or undefined if the scan has failed. */
export const parseScan = (scanResult: string | undefined): InterfereScanEntry[] | undefined => {
  try {
    const list = JSON.parse(scanResult ?? '');
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
};
