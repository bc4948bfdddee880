import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { nbRebootDevice } from '#/services/device/bridges/bridgeCare';
import { getPykDeviceDetail } from '#/services/device/bridges/bridgeLists';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type Ask = ReturnType<typeof useBridge>;

/** Whether the bridge has stopped running since it was read. One that the others don't hear any more restarts. */
const isRestarted = async (ask: Ask, { sn, onlineTime }: BridgeDetail) => {
  try {
    const { data } = await ask((weburl, sid) => ensureSuccess(getPykDeviceDetail(weburl, sid, null, sn)));
    return Number(data?.onlineTime) < Number(onlineTime);
  } catch (error) {
    if (error instanceof Refused && !error.isSessionOver) return true;
    throw error;
  }
};

/** Restarts one bridge. Its answer may be lost when the way to it leads over its own link. */
export const restartBridge = (ask: Ask, bridge: BridgeDetail): Promise<void> =>
  writeOverLink(
    () => ask((weburl, sid) => nbRebootDevice(weburl, sid, true, bridge.sn)),
    () => isRestarted(ask, bridge),
  );
