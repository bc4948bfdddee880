/*
 * Registers a local source that gathers devices from two reads, the main device's neighbours and
 * the switch list, in one common form. `conflictNotices` turns the joint list into notices. Bridge
 * projects are left out here.
 */
import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { fetchLoqDeviceListFromKestroUrl } from '#/services/device/deviceLists';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { kestroNeighborUrl } from '#/services/device/neighbors';
import { addNoticeLocalHandler, PartlyRead } from '../registry/networkNotices';
import { conflictNotices } from './conflicts';

const moduleName = 'CONFLICT_LOCAL_MODULE';

/**
 * With this code the read counts as complete, and the neighbours alone make up the list.
 */
const NO_SWITCHES_CODE = 1;

addNoticeLocalHandler(async (network) => {
  if (network.isBridgeProject) return [];
  const toNetworkId = networkIdOf(network);
  const { neighbor = [] } = await atMainDevice(network, (host, sid) => kestroNeighborUrl(host, sid));
  const devices = neighbor.map(
    ({ deviceType, devSN, devMac, networkId, networkName, software }): ConflictDevice => ({
      deviceType,
      sn: devSN,
      mac: devMac,
      networkId,
      networkName,
      toNetworkId,
      softwareVersion: software,
    }),
  );
  const {
    code,
    msg,
    loqData = [],
  } = await fetchLoqDeviceListFromKestroUrl(network.mainDeviceUrl, network.kestroUserToken);
  // These join the neighbours before the notices are made, so one notice can count both: two
  // foreign neighbours and one foreign switch give a length of 3.
  for (const { deviceType, serialNumber, mac, networkId, networkName, software, product } of loqData) {
    const reportedDevice = { deviceType, sn: serialNumber, mac, networkId, networkName };
    devices.push({ ...reportedDevice, toNetworkId, softwareVersion: software, productType: product });
  }
  const notices = conflictNotices(network, { moduleName, devices });
  // The neighbours were read even if the switch list failed, so the error carries the notices
  // found so far instead of losing them.
  if (code !== 0 && code !== NO_SWITCHES_CODE) throw new PartlyRead(notices, msg);
  return notices;
}, moduleName);
