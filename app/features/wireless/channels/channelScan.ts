import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { fastAutoScan } from './analyser';
import type { RatioApEntry } from './ratio';

export const SCAN_SECONDS = 30;

/** `before`: the access points before the scan. `isSure`: an answer has confirmed the start. */
type Scan = { endsAt: number; before: RatioApEntry[]; isSure: boolean };

/** Scans whose result the user hasn't seen yet, by network. A screen that is opened again follows them. */
const scans = new Map<string, Scan>();

export const scanOf = ({ lnid }: NetworkRecord): Scan | undefined => scans.get(lnid);

export const secondsLeft = (network: NetworkRecord): number =>
  Math.max(0, Math.ceil(((scanOf(network)?.endsAt ?? 0) - Date.now()) / 1000));

export const forgetScan = ({ lnid }: NetworkRecord): boolean => scans.delete(lnid);

/** Has all access points choose new channels. Without an answer the scan is followed, too: it may have started. */
export const beginScan = async (network: NetworkRecord, before: RatioApEntry[]): Promise<void> => {
  const { success, msg, isUnanswered } = await fastAutoScan(network);
  if (!success && !isUnanswered) throw new Error(sentences(I18n.t('optimizeNet.automaticChannelTuningFailed'), msg));
  scans.set(network.lnid, { endsAt: Date.now() + SCAN_SECONDS * 1000, before, isSure: success });
};
