import { I18n } from '#/core/text/I18n';
import { getAddDeviceHistoryList, pushAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { setDevName } from '#/services/cloud/deviceClients';
import { addDeviceToNet, type DeviceInfo, getDeviceInfoFromNimbo } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import type { NewDevice, Source } from './NewDevice';

/** The cloud leaves this in place of the name of who holds the device, also when that is the user himself. */
const SOMEBODY_ELSE = '{1}';

/** The cloud has said no; without an answer nobody knows. */
export class Refused extends Error {}

const hasController = ({ totalAc = 0 }: NetworkRecord) =>
  totalAc > 0 || getAddDeviceHistoryList().some(({ deviceType }) => deviceType === 'AC');

/** The project that holds the device, as far as the user may know it there. */
const holderOf = async (sn: string, tenant: Pick<NetworkRecord, 'tenantId'>) => {
  const { success, groupId } = await callInTenant<DeviceInfo>(tenant, () => getDeviceInfoFromNimbo(sn));
  return success && groupId ? `${groupId}` : undefined;
};

/** Why the cloud leaves the device where it is. */
const boundTo = (holder: string | undefined) => {
  const isHolder = ({ nimboGroupId }: NetworkRecord) => !!holder && `${nimboGroupId}` === holder;
  const [project] = networkStore.queryNetwork({ filter: isHolder });
  return project
    ? I18n.t('addDevice.inOtherProject', { name: project.networkName })
    : I18n.t('addDevice.deviceBoundToOther');
};

/** Has the cloud take a device into the network. Fails with a text for the user. */
export const addToNetwork = async (network: NetworkRecord, device: NewDevice, source: Source): Promise<void> => {
  const { password: _, ...entry } = device;
  const { deviceSn, deviceName } = entry;
  if (!network.nimboGroupId) throw new Error(I18n.t('domain.noSync2Cloud'));
  if (getAddDeviceHistoryList().some((one) => one.deviceSn === deviceSn))
    throw new Error(I18n.t('addDevice.noNeedAdd'));
  if (device.deviceType === 'AC' && network.businessType === 'AC' && hasController(network))
    throw new Error(I18n.t('addDevice.addError7'));
  const { success, code, msg } = await callInTenant(network, () => addDeviceToNet(network, device, source));
  if (!success) {
    // Who works in a colleague's project may have the device in one of his own.
    const holder = (await holderOf(deviceSn, network)) ?? (await holderOf(deviceSn, {}));
    // It is in when an earlier answer was lost on its way.
    if (holder !== `${network.nimboGroupId}`) {
      const reason = msg.includes(SOMEBODY_ELSE) ? boundTo(holder) : msg;
      throw code === undefined ? new Error(reason) : new Refused(reason);
    }
    if (deviceName) {
      // It may have been typed only now.
      const named = await callInTenant(network, () => setDevName(deviceSn, network.nimboGroupId, deviceName));
      if (!named.success) throw new Error(named.msg);
    }
  }
  pushAddDeviceHistoryList(entry);
};
