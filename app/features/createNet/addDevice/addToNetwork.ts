import { I18n } from '#/core/text/I18n';
import { getAddDeviceHistoryList, pushAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { addDeviceToNet, type DeviceInfo, getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import type { NewDevice, Source } from './NewDevice';

/** In place of a name the cloud leaves this when the device belongs to an account that is none of the user's business. */
const SOMEBODY_ELSE = '{1}';

/** The cloud has said no; without an answer nobody knows. */
export class Refused extends Error {}

const hasController = ({ totalAc = 0 }: NetworkRecord) =>
  totalAc > 0 || getAddDeviceHistoryList().some(({ deviceType }) => deviceType === 'AC');

/** Also when an earlier answer was lost on its way. */
const isIn = async (network: NetworkRecord, sn: string) => {
  const { success, groupId } = await callInTenant<DeviceInfo>(network, () => getDeviceInfoFromNimbo(sn));
  return success && !!groupId && `${groupId}` === `${network.nimboGroupId}`;
};

/** Has the cloud take a device into the network. Fails with a text for the user. */
export const addToNetwork = async (network: NetworkRecord, device: NewDevice, source: Source): Promise<void> => {
  const { password: _, ...entry } = device;
  const { deviceSn } = entry;
  if (!network.nimboGroupId) throw new Error(I18n.t('domain.noSync2Cloud'));
  if (getAddDeviceHistoryList().some((one) => one.deviceSn === deviceSn))
    throw new Error(I18n.t('addDevice.noNeedAdd'));
  if (device.deviceType === 'AC' && network.businessType === 'AC' && hasController(network))
    throw new Error(I18n.t('addDevice.addError7'));
  const { success, code, msg } = await callInTenant(network, () => addDeviceToNet(network, device, source));
  if (!success && !(await isIn(network, deviceSn))) {
    const reason = msg.includes(SOMEBODY_ELSE) ? I18n.t('addDevice.deviceBoundToOther') : msg;
    throw code === undefined ? new Error(reason) : new Refused(reason);
  }
  pushAddDeviceHistoryList(entry);
};
