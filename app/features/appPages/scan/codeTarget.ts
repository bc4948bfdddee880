import { LEGACY_BRIDGE_MODELS, modelsByType } from '#/model/catalog/models';
import { checkDeviceQrCode } from '#/model/validators';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { type DeviceType, getNimboAllDeviceTypeMap } from '#/services/cloud/deviceTypes';

type Device = { model: string; sn: string; mac: string };

/** What a scanned code leads to. */
export type CodeTarget =
  | { kind: 'device'; device: Device; type: DeviceType }
  | { kind: 'bridge'; device: Device }
  | { kind: 'legacyBridge'; model: string }
  | { kind: 'link'; url: string }
  /** A device of a model that the cloud doesn't know. */
  | { kind: 'unknownDevice'; model: string }
  | { kind: 'nothing' };

const PREFIX = 'QK-';

const withoutPrefix = (model: string) => (model.includes(PREFIX) ? (model.split(PREFIX)[1] ?? '') : model);

/** Bridges are recognised without the cloud's list, too: on site the phone may never have got it. */
const isBridge = (model: string, type: DeviceType | undefined) =>
  type ? type.deviceClass === 'PYK' : modelsByType.PYK.some((bridgeModel) => bridgeModel === model.toUpperCase());

/**
 * Returns what a scanned code leads to. Checks for devices first: some of their codes are links. `types`: the models
 * that the cloud knows.
 */
export const codeTarget = (code: string, types: Record<string, DeviceType>): CodeTarget => {
  const text = code.replace(/\s/g, '');
  const { errMsg, data } = checkDeviceQrCode(text);
  const device = { model: data.model ?? '', sn: data.sn ?? '', mac: data.mac ?? '' };
  const model = withoutPrefix(device.model);
  const type = errMsg || !Object.hasOwn(types, model) ? undefined : types[model];
  if (!errMsg && isBridge(model, type)) {
    const isLegacy = LEGACY_BRIDGE_MODELS.some((name) => model.toUpperCase().includes(name));
    return isLegacy
      ? { kind: 'legacyBridge', model: model.toUpperCase() }
      : { kind: 'bridge', device: { ...device, model } };
  }
  if (type) return { kind: 'device', device, type };
  if (isWebAddress(text)) return { kind: 'link', url: text };
  return errMsg ? { kind: 'nothing' } : { kind: 'unknownDevice', model };
};

/**
 * Returns the models that are needed to read a code. Asks the cloud again if the code's model is unknown: it may be
 * new.
 */
export const typesFor = async (code: string): Promise<Record<string, DeviceType>> => {
  const types = await getNimboAllDeviceTypeMap();
  const { kind } = codeTarget(code, types);
  // Some devices' codes are links.
  const isNew = kind === 'unknownDevice' || (kind === 'link' && !checkDeviceQrCode(code.replace(/\s/g, '')).errMsg);
  return isNew ? getNimboAllDeviceTypeMap(true) : types;
};
