/*
 * Registers a local source that turns the devices of all bridge pairs into conflict notices.
 * `conflictNotices` then sorts them into new and foreign devices by their `networkId`.
 */
import { getWdsListInfoLite } from '#/services/device/bridges/bridgePairs';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { addNoticeLocalHandler } from '../registry/networkNotices';
import { bridgeOf } from './bridgeAccess';
import { conflictNotices } from './conflicts';

const moduleName = 'BRIDGE_CONFLICT_LOCAL_MODULE';

addNoticeLocalHandler(async (network) => {
  const bridge = bridgeOf(network);
  if (!bridge) return [];
  const { wdsList, msg } = await getWdsListInfoLite(...bridge);
  // Throwing keeps a failed read distinct from an empty list, which would mean no conflicts.
  if (!wdsList) throw new Error(msg);
  const devices = wdsList
    .flatMap(({ list_pair }) => list_pair.deviceList)
    .map(({ dev_type: deviceType, sn, mac, networkId, networkName }) => ({
      deviceType,
      sn,
      mac,
      networkId,
      networkName,
      toNetworkId: networkIdOf(network),
      productType: 'PYK',
    }));
  // `isPyk` pins the notices and keeps the same text for one or several foreign devices.
  return conflictNotices(network, { moduleName, devices, isPyk: true });
}, moduleName);
