import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { noteRestart } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbRebootDevice } from '#/services/device/bridges/bridgeCare';
import { getPykDeviceDetail } from '#/services/device/bridges/bridgeLists';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;

/** Returns whether the bridge has restarted since it was read. If the other bridges don't find it, it is restarting. */
const isRestarted = async (runAtBridge: BridgeRunner, { sn, onlineTime }: BridgeDetail) => {
  try {
    const { data } = await runAtBridge((weburl, sid) => ensureSuccess(getPykDeviceDetail(weburl, sid, null, sn)));
    return Number(data?.onlineTime) < Number(onlineTime);
  } catch (error) {
    if (error instanceof Refused && !error.isSessionOver) return true;
    throw error;
  }
};

/** Restarts one bridge of the network. The answer may get lost with the bridge's own link. */
export const restartBridge = async (
  network: NetworkRecord,
  runAtBridge: BridgeRunner,
  bridge: BridgeDetail,
): Promise<void> => {
  await writeOverLink(
    () => runAtBridge((weburl, sid) => nbRebootDevice(weburl, sid, true, bridge.sn)),
    () => isRestarted(runAtBridge, bridge),
  );
  noteRestart(network, { serialNumber: bridge.sn, productType: 'PYK', onlineStatus: 'ON' });
};
