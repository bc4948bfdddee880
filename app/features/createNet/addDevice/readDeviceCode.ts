import { I18n } from '#/core/text/I18n';
import { codeTarget } from '#/features/appPages';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceType } from '#/services/cloud/deviceTypes';
import { type NewDevice, noDevice } from './NewDevice';

export type ScanResult =
  | { kind: 'device'; device: NewDevice }
  | { kind: 'bridge'; device: { model: string; sn: string; mac: string } }
  | { kind: 'legacyBridge'; model: string };

/** Why a device of this class can't join the network. */
const refusalOf = (deviceClass: string | undefined, { businessType, totalAc = 0 }: NetworkRecord) => {
  const hasController = businessType === 'AC';
  if (deviceClass === 'AP' && hasController) return 'addDevice.addError5';
  if (deviceClass !== 'AC') return undefined;
  if (!hasController) return 'addDevice.addError6';
  return totalAc > 0 ? 'addDevice.addError7' : undefined;
};

/**
 * Returns the device, or the wireless bridge, that a scanned code stands for. Throws the text to show if the code isn't
 * a device's, or if the device can't be added. `network`: the existing network that the device is to join. A bridge
 * can't join one.
 */
export const readDeviceCode = (
  code: string,
  types: Record<string, DeviceType>,
  network?: NetworkRecord,
): ScanResult => {
  const refuse = (key: string) => new Error(I18n.t(key));
  const target = codeTarget(code, types);
  if (target.kind === 'nothing' || target.kind === 'link') throw refuse('utils.qrCodeNotLegal');
  if (!Object.keys(types).length) throw refuse('addDevice.detectDeviceType');
  if (target.kind === 'unknownDevice') throw refuse('addDevice.unSupportType');
  if (target.kind !== 'device') {
    if (network) throw refuse('addDevice.unSupportBridge');
    return target;
  }
  const { device, type } = target;
  const refusal = network && refusalOf(type.deviceClass, network);
  if (refusal) throw refuse(refusal);
  const { model: deviceModel, sn: deviceSn, mac: deviceMac } = device;
  return {
    kind: 'device',
    device: { ...noDevice, deviceType: type.deviceClass ?? '', deviceModel, deviceSn, deviceMac },
  };
};
