import type { InterfereScanEntry } from '#/components/chart/interferenceCurves';

/** The Wi-Fis that the phone heard; undefined when it could not listen. */
export const heard = (scanResult: string | undefined): InterfereScanEntry[] | undefined => {
  try {
    const list = JSON.parse(scanResult ?? '');
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
};
