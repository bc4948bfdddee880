import { formatMac } from '#/core/helpers/mac';
import { codeTarget } from '#/features/appPages';
import { checkDeviceQrCode } from '#/model/validators';
import type { DeviceType } from '#/services/cloud/deviceTypes';
import type { SetupBridge } from './SetupBridge';

/** Returns the data in a bridge's code, or undefined for any other code. `types`: the models that the cloud knows. */
export const readLabel = (scanned: string, types: Record<string, DeviceType>): SetupBridge | undefined => {
  const { sn, model, mac } = checkDeviceQrCode(scanned.replace(/\s/g, '')).data;
  const address = formatMac(mac ?? '').toUpperCase();
  const isWhole =
    /^(?:[\dA-F]{2}:){5}[\dA-F]{2}$/.test(address) && /^\w+$/.test(sn ?? '') && /^[\w-]+$/.test(model ?? '');
  if (!isWhole || codeTarget(scanned, types).kind === 'device') return undefined;
  return { mac: address, sn: sn ?? '', deviceType: model?.replace(/^.*QK-/, '') };
};
