import { nbRebootDevice } from '#/services/device/bridges/bridgeCare';
import { getPykDeviceDetail } from '#/services/device/bridges/bridgeLists';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { DeviceError } from '#/services/device/DeviceError';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type Ask = ReturnType<typeof useBridge>;

const ENDED = 2;
/** Nobody answered, in contrast to a bridge that doesn't hear the other one. */
const SILENT = -2;

/** Whether the bridge has stopped running since it was read. One that the others don't hear any more restarts. */
const isRestarted = (ask: Ask, { sn, onlineTime }: BridgeDetail) =>
  ask(async (weburl, sid) => {
    const { code, msg, data } = await getPykDeviceDetail(weburl, sid, null, sn);
    if (code === ENDED || code === SILENT) throw new DeviceError(msg, code === ENDED ? 401 : code);
    return !data || Number(data.onlineTime) < Number(onlineTime);
  });

/** Restarts one bridge. Its answer may be lost when the way to it leads over its own link. */
export const restartBridge = (ask: Ask, bridge: BridgeDetail): Promise<void> =>
  writeOverLink(
    () => ask((weburl, sid) => nbRebootDevice(weburl, sid, true, bridge.sn)),
    () => isRestarted(ask, bridge),
  );
