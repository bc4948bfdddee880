import type { Run } from '#/core/useRun';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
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

/** At first, "100 %" may still mean the previous test. */
const MAX_STALE_REPLIES = 5;

const isOver = ({ completePercent }: TestRecord) => completePercent === 100;

/**
 * Returns a function that `useRun` calls again and again: at first it starts a test for crowded rooms, then it reads
 * the progress until the test is over. It throws if the test can't be started.
 */
export const followTest = (network: NetworkRecord, sn: string) => {
  let isStarted = false;
  /** The cloud has reported this test, not the previous one. */
  let isReported = false;
  let staleReplies = 0;
  let lastRecord: TestRecord = {};

  /** Returns undefined if the state can't be read now. */
  const readRecord = async () => {
    const reply = await atCloud(network, () => getHighDensityWifiTestTrigger(sn)).catch(() => undefined);
    return reply?.data as TestRecord | undefined;
  };
  /** The cloud refuses a second test while one is running. */
  const isUnderWay = async () => {
    const record = await readRecord();
    if (!record) throw new Error();
    const hasTimeLeft = !!record.exceptSconds;
    return hasTimeLeft && !isOver(record);
  };
  const start = () => changeAtCloud(network, () => highDensityWifiTestTrigger(sn, {}), isUnderWay);

  return async (): Promise<TestRun> => {
    if (!isStarted) await start();
    isStarted = true;
    if (isReported && isOver(lastRecord)) return { isRunning: false, record: lastRecord };
    const record = await readRecord();
    if (!record) return { isRunning: true, record: lastRecord };
    // This may still be the previous test.
    if (isOver(record) && !isReported) {
      staleReplies += 1;
      if (staleReplies <= MAX_STALE_REPLIES) return { isRunning: true, record: lastRecord };
    }
    isReported = true;
    lastRecord = record;
    return { isRunning: !isOver(record), record };
  };
};

/** A phone that has joined the test Wi-Fi. */
export type TestPhone = { mac: string; staMac: string; manufacture?: string; linkMode?: string; is5g?: boolean };

export const getHighDensityWifiSTA = async (network: NetworkRecord, sn: string): Promise<TestPhone[]> => {
  const { data } = await atCloud(network, () => getHighDensityWifiTestSTA(sn));
  return demandList(data as TestPhone[]);
};
