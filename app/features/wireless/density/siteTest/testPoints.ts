import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { DENSITY_TEST_AP_MODELS } from '#/model/catalog/models';
import { atCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { inGroup } from '#/model/settings/inGroup';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getHds5gSsid, setHds5gSsid } from '#/services/cloud/highDensityTest';

// What the test needs: an access point, and a Wi-Fi of its own on it. All throw with a text for the user.

/** The access points of a network that can run the test. */
export const getTestPoints = async (network: NetworkRecord): Promise<DeviceRecord[]> => {
  // Throws if the network isn't in the cloud, which runs the test.
  await inGroup(network, async () => undefined);
  const { success, deviceList } = await getDevicesList(network, true, {
    productClass: DENSITY_TEST_AP_MODELS.join(),
    workRole: 'apLayer',
    require_sta: true,
    require_channel: true,
  });
  if (!success) throw new Error(I18n.t('highDensity.getTestDevFail'));
  return deviceList;
};

/** The name of the test's Wi-Fi; empty when the access point has none yet. */
export const findTestSsid = async (network: NetworkRecord, sn: string): Promise<string> => {
  const { data } = await atCloud(network, () => getHds5gSsid(sn));
  return data ?? '';
};

export const makeTestSsid = async (network: NetworkRecord, sn: string): Promise<string> => {
  await demandWriting(network);
  const make = () => atCloud(network, () => setHds5gSsid(sn));
  const reply = await writeAndVerify(make, async () => !!(await findTestSsid(network, sn)));
  const name = reply?.data || (await findTestSsid(network, sn));
  if (!name) throw new Error(I18n.t('common.unknownError'));
  return name;
};
