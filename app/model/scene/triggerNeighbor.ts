import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { sendNeighborInfo } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { fetchLoqDeviceListFromKestroUrl } from '#/services/device/deviceLists';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { kestroNeighborUrl } from '#/services/device/neighbors';
import { sceneLogin } from './sceneLogin';

const ATTEMPTS = 3;

type Outcome = { success: boolean; msg: string };

const failureOf = (key: string): Outcome => ({ success: false, msg: I18n.t(key) });

/** Reads the devices and smart switches that the main device sees, or returns undefined if it doesn't tell. */
const readNeighbors = async (network: NetworkRecord, host: string, sid: string) => {
  const { neighbor = [] } = await kestroNeighborUrl(host, sid);
  const { loqData } = await fetchLoqDeviceListFromKestroUrl(host, sid, networkIdOf(network));
  const switches = loqData?.map((device) => ({ ...device, devMac: device.mac, devSn: device.serialNumber }));
  return switches && [...neighbor, ...switches];
};

/**
 * Reads on site which devices the network's main device sees around it, and sends the list to the cloud. Tries again a
 * few times if they can't be read. Never throws: the result tells.
 */
export const triggerNeighbor = async (network: NetworkRecord, attempt = 1): Promise<Outcome> => {
  const { mainDeviceUrl, mainDeviceSn = '', mainProductType = '' } = network;
  if (attempt > ATTEMPTS) return failureOf('sceneConfig.devNeighborUploadFail');
  const host = mainDeviceUrl || Urls.kestro;
  let sid: string | undefined;
  try {
    sid = await sceneLogin(network, host);
  } catch (error) {
    return failed(error);
  }
  if (!sid) return failureOf('sceneConfig.loginDeviceFail');
  try {
    const neighbors = await readNeighbors(network, host, sid);
    if (neighbors) {
      const send = () => sendNeighborInfo(mainDeviceSn, mainProductType, neighbors);
      const { success, msg } = await callInTenant(network, send);
      return { success, msg };
    }
  } catch (error) {
    console.log('the neighbours could not be read', error);
  }
  return triggerNeighbor(network, attempt + 1);
};
