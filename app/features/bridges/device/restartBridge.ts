import { isSilent } from '#/services/device/bridges/bridgeCall';
import { nbRebootDevice } from '#/services/device/bridges/bridgeCare';
import { getPykDeviceDetail } from '#/services/device/bridges/bridgeLists';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import type { BridgePlace } from '../access/BridgeAccess';
import { accessOf } from '../access/bridgeSession';
import type { useBridge } from '../access/useBridge';

/** Whether the bridge has gone on running since `before`. One that is silent or missing restarts. */
const runsOn = async (place: BridgePlace, { sn, onlineTime }: BridgeDetail) => {
  const { weburl, kestroSid } = accessOf(place);
  const { data } = await getPykDeviceDetail(weburl, kestroSid, null, sn);
  return Number(data?.onlineTime) >= Number(onlineTime);
};

/** Restarts one bridge. Its answer may be lost when the way to it leads over its own link. */
export const restartBridge = (ask: ReturnType<typeof useBridge>, place: BridgePlace, bridge: BridgeDetail) =>
  ask(async (weburl, sid) => {
    try {
      await nbRebootDevice(weburl, sid, true, bridge.sn);
    } catch (error) {
      if (!isSilent(error) || (await runsOn(place, bridge))) throw error;
    }
  });
