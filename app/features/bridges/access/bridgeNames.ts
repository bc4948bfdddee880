import { isValidDeviceName } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { isNamedBridge, type WdsPairDevice } from '#/services/device/bridges/bridgeRecords';

export const isHead = ({ role }: Pick<WdsPairDevice, 'role'>) => `${role}`.toLowerCase() === 'ap';

/** Returns the bridge at the recorder. */
export const getApInfo = <T extends Pick<WdsPairDevice, 'role'>>(devices: T[]): T | undefined => devices.find(isHead);

/** Returns the bridge's name. Without one, returns its model and the end of its MAC, as its Wi-Fi shows it. */
export const getPykDeviceHostName = (
  device: Pick<WdsPairDevice, 'hostname' | 'dev_type'> & { mac?: string },
): string => {
  if (isNamedBridge(device)) return `${device.hostname}`;
  const { dev_type: model, mac } = device;
  return mac ? `${model} ${mac.replaceAll(':', '').slice(-4).toUpperCase()}` : model;
};

/** Returns the name of the pair: that of the bridge at the recorder, or else its number. */
export const getGroupName = (devices: WdsPairDevice[], index: string | number): string => {
  const head = getApInfo(devices) ?? devices[0];
  return head && isNamedBridge(head)
    ? `${head.hostname}`
    : I18n.t('netBridgeMng.bridgeGroupOf', { number: Number(index) + 1 });
};

/** Returns what is wrong with a bridge's name, or an empty text. */
export const checkEditPykDeviceName = (name: string): string => {
  if (!name.trim()) return I18n.t('netBridgeMng.nameOfBridgeWanted');
  return isValidDeviceName(name) ? '' : I18n.t('netBridgeMng.nameOfBridgeRules');
};
