import { pykFastAutoChan, pykGetWorkModel, pykSetWorkModel } from '#/services/device/bridges/bridgeCare';
import { dataOf } from '#/services/device/deviceCommand';
import { isHead } from '../access/bridgeNames';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from '../device/writeOverLink';
import { type BridgePair, readPair } from './pairOf';

// Either breaks the link off for a moment, and with it perhaps the way that the answer takes.

type Ask = ReturnType<typeof useBridge>;

/** How a long-range bridge uses its link. */
export const changeWorkModel = (ask: Ask, sn: string, model: string): Promise<void> =>
  writeOverLink(
    () => ask((weburl, sid) => dataOf(pykSetWorkModel(weburl, sid, sn, model))),
    async () => (await ask((weburl, sid) => dataOf(pykGetWorkModel(weburl, sid, sn))))?.model === model,
  );

/** Whether the link has come up anew, or is about to. */
const hasMoved = (before: BridgePair, now: BridgePair) =>
  before.head?.channel !== now.head?.channel ||
  before.bridges.some((one) => {
    const same = now.bridges.find(({ sn }) => sn === one.sn);
    return !same || (!isHead(one) && Number(same.connectTime) < Number(one.connectTime));
  });

/** Has the bridges look for a quieter channel. */
export const channelOptimize = (ask: Ask, pair: BridgePair, sn: string): Promise<void> =>
  writeOverLink(
    () => ask((weburl, sid) => dataOf(pykFastAutoChan(weburl, sid, sn))),
    async () => hasMoved(pair, await readPair(ask, sn)),
  );
