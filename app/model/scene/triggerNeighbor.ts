import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { sendNeighborInfo } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { fetchLoqDeviceListFromKestroUrl } from '#/services/device/deviceLists';
import { loginKestro } from '#/services/device/login';
import { kestroNeighborUrl } from '#/services/device/neighbors';

const ATTEMPTS = 3;

type Outcome = { success: boolean; msg: string };

const refused = (key: string): Outcome => ({ success: false, msg: I18n.t(key) });

/** Hands the cloud what the network's main device sees around it: devices and smart switches. */
export const triggerNeighbor = async (network: NetworkRecord, attempt = 1): Promise<Outcome> => {
  const { mainDeviceUrl: host, kestroPassword = '', lnid, mainDeviceSn = '', mainProductType = '' } = network;
  if (attempt > ATTEMPTS) return refused('sceneConfig.devNeighborUploadFail');
  let sid: string | undefined;
  try {
    const stopFlag = { stop: false };
    const login = loginKestro(host ?? Urls.kestro, DEVICE_ADMIN_USER, kestroPassword, 50, stopFlag);
    const answer = await withTimeout(login, 30000, stopFlag);
    if (!answer.success) return { success: false, msg: answer.msg };
    sid = answer.kestroSid;
  } catch (error) {
    return failed(error);
  }
  if (!sid) return refused('sceneConfig.loginDeviceFail');
  try {
    const { neighbor = [] } = await kestroNeighborUrl(host, sid);
    const { code, loqData = [] } = await fetchLoqDeviceListFromKestroUrl(host, sid, lnid);
    if (code === 0) {
      const switches = loqData.map((one) => ({ ...one, devMac: one.mac, devSn: one.serialNumber }));
      await callInTenant(network, () => sendNeighborInfo(mainDeviceSn, mainProductType, [...neighbor, ...switches]));
      return { success: true, msg: '' };
    }
  } catch (error) {
    console.log('the neighbours could not be read', error);
  }
  return triggerNeighbor(network, attempt + 1);
};
