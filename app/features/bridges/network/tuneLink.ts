import { pykFastAutoChan, pykGetWorkModel, pykSetWorkModel } from '#/services/device/bridges/bridgeCare';
import { dataOf } from '#/services/device/deviceCommand';
import { isHead } from '../access/bridgeNames';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from '../device/writeOverLink';
import { type BridgePair, readPair } from './pairOf';

// Both changes interrupt the link for a moment, so the answer may get lost.

type BridgeRunner = ReturnType<typeof useBridge>;

/** Sets the work mode of a long-range bridge. */
export const changeWorkModel = (runAtBridge: BridgeRunner, sn: string, model: string): Promise<void> =>
  writeOverLink(
    () => runAtBridge((weburl, sid) => dataOf(pykSetWorkModel(weburl, sid, sn, model))),
    async () => (await runAtBridge((weburl, sid) => dataOf(pykGetWorkModel(weburl, sid, sn))))?.model === model,
  );

/** Returns whether the channel has changed, or a bridge has left or reconnected. */
const hasMoved = (oldPair: BridgePair, currentPair: BridgePair) =>
  oldPair.head?.channel !== currentPair.head?.channel ||
  oldPair.bridges.some((bridge) => {
    const currentBridge = currentPair.bridges.find(({ sn }) => sn === bridge.sn);
    return !currentBridge || (!isHead(bridge) && Number(currentBridge.connectTime) < Number(bridge.connectTime));
  });

/** Has the bridges look for a quieter channel. */
export const channelOptimize = (runAtBridge: BridgeRunner, pair: BridgePair, sn: string): Promise<void> =>
  writeOverLink(
    () => runAtBridge((weburl, sid) => dataOf(pykFastAutoChan(weburl, sid, sn))),
    async () => hasMoved(pair, await readPair(runAtBridge, sn)),
  );
