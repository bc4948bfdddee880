import { pykFastAutoChan, pykGetWorkModel, pykSetWorkModel } from '#/services/device/bridges/bridgeCare';
import { dataOf } from '#/services/device/deviceCommand';
import { isHead } from '../access/bridgeNames';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from '../device/writeOverLink';
import { type BridgePair, readPair } from './pairOf';

// Both changes interrupt the link for a moment, so the answer may get lost.

type Ask = ReturnType<typeof useBridge>;

/** Sets the work mode of a long-range bridge. */
export const changeWorkModel = (ask: Ask, sn: string, model: string): Promise<void> =>
  writeOverLink(
    () => ask((weburl, sid) => dataOf(pykSetWorkModel(weburl, sid, sn, model))),
    async () => (await ask((weburl, sid) => dataOf(pykGetWorkModel(weburl, sid, sn))))?.model === model,
  );

/** Returns whether the channel has changed, or a bridge has left or reconnected. */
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
