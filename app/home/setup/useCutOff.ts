import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isCutOff } from './configure/isCutOff';

const POLL_INTERVAL_MS = 5000;

/** Whether the new home's router has no Internet, as it says on its own Wi-Fi. */
export const useCutOff = (lnid: string, home?: NetworkRecord) =>
  useRead(['newLine', lnid], async () => ({ isCut: !!home && (await isCutOff(home)) }), POLL_INTERVAL_MS);
