import { I18n } from '#/core/text/I18n';
import type { Run } from '#/core/useRun';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  getHighDensityWifiTestSTA,
  getHighDensityWifiTestTrigger,
  highDensityWifiTestTrigger,
} from '#/services/cloud/highDensityTest';

/** How far the test is, and what it has found so far. */
export type TestRecord = {
  completePercent?: number;
  /** The seconds that are left. */
  exceptSconds?: number;
  /** The rate of each channel that was measured, in percent. The cloud doesn't say whether a high one is good. */
  channelMap?: Record<string, number>;
};

type TestRun = Run & { record: TestRecord };

/** So often "100 %" may still tell of the test before. */
const OLD_NEWS = 5;

const isOver = ({ completePercent }: TestRecord) => completePercent === 100;

/** For `useRun`: begins a test and follows it to its end. Fails when none could be begun. */
export const followTest = (network: NetworkRecord, sn: string) => {
  let isBegun = false;
  let isSeen = false;
  let oldNews = 0;
  let last: TestRecord = {};

  /** Undefined when it could not be read: it is read again the next time. */
  const read = async () => {
    const reply = await inGroup(network, () => getHighDensityWifiTestTrigger(sn)).catch(() => undefined);
    return reply?.code === 0 ? (reply.data as TestRecord) : undefined;
  };
  const begin = async () => {
    const { code, msg } = await inGroup(network, () => highDensityWifiTestTrigger(sn, {}));
    if (code === 0) return;
    // Whoever comes back to a test that still runs is refused a second one.
    const now = await read();
    if (!now?.exceptSconds || isOver(now)) throw new Error(msg || I18n.t('common.unknownError'));
  };

  return async (): Promise<TestRun> => {
    if (!isBegun) await begin();
    isBegun = true;
    if (isSeen && isOver(last)) return { isRunning: false, record: last };
    const now = await read();
    if (!now || (isOver(now) && !isSeen && ++oldNews <= OLD_NEWS)) return { isRunning: true, record: last };
    isSeen = true;
    last = now;
    return { isRunning: !isOver(now), record: now };
  };
};

/** A phone that the access point has met meanwhile. */
export type TestPhone = { mac: string; staMac: string; manufacture?: string; linkMode?: string; is5g?: boolean };

export const getHighDensityWifiSTA = async (network: NetworkRecord, sn: string): Promise<TestPhone[]> => {
  const { code, msg, data } = await inGroup(network, () => getHighDensityWifiTestSTA(sn));
  if (code !== 0 || !Array.isArray(data)) throw new Error(msg);
  return data as TestPhone[];
};
