import { judgeNewVersion } from '#/core/helpers/version';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { layerNameOf } from '#/model/topology/layers';
import type { LayerName, TopoLayer } from '#/model/topology/TopoLayer';
import type { SceneAbility } from '#/services/cloud/sceneConfig';

/** The cloud's names for the place of a device in its network. */
const roles: Record<LayerName, string> = {
  gwLayer: 'GATEWAY',
  acLayer: 'AC',
  switchLayer: 'SWITCH',
  apLayer: 'AP',
  pykLayer: 'BRIDGE',
  unknownLayer: 'UNKNOWN',
};

export type SceneTopoRole = { deviceRole: string; productType: string };

/** Returns the kinds of devices in the network, without layers that have no device online. */
export const rolesIn = (layers: TopoLayer[] = []): SceneTopoRole[] =>
  layers
    .filter(({ onlineCount }) => onlineCount > 0)
    .flatMap(({ name, members }) => members.map(({ productType }) => ({ deviceRole: roles[name], productType })));

export type SceneBusinessState = { businessType: string; enable: boolean; needUpdate: boolean };

/** Returns whether the network can have a kind of business, and whether a device needs newer firmware for it. */
const stateOf = (businessType: string, rules: SceneAbility[], onlineDevices: DeviceRecord[]): SceneBusinessState => {
  const state = { businessType, enable: false, needUpdate: false };
  for (const { softwareVersion, productType, deviceRole, relateDeviceType } of rules) {
    if (softwareVersion === 'NA') continue;
    state.enable =
      !relateDeviceType?.length || onlineDevices.some((device) => relateDeviceType.includes(device.productType));
    if (softwareVersion === 'ALL') break;
    const isMeant = (device: DeviceRecord) =>
      device.productType === productType && roles[layerNameOf(device.devMode)] === deviceRole;
    const isTooOld = (device: DeviceRecord) => !judgeNewVersion(device.softwareVersion, Number(softwareVersion));
    state.needUpdate ||= onlineDevices.some((device) => isMeant(device) && isTooOld(device));
  }
  return state;
};

/** Returns which kinds of business the network can have. `abilities`: the cloud's rules, by "<product type>_<role>". */
export const judgeAbilities = (
  topoRoles: SceneTopoRole[],
  abilities: Record<string, SceneAbility[]>,
  onlineDevices: DeviceRecord[],
): SceneBusinessState[] => {
  const deviceKinds = new Set(topoRoles.map(({ productType, deviceRole }) => `${productType}_${deviceRole}`));
  const rules = [...deviceKinds].flatMap((kind) => abilities[kind] ?? []);
  const businessTypes = new Set(rules.map(({ businessType }) => businessType));
  return [...businessTypes].map((businessType) => {
    const itsRules = rules.filter((rule) => rule.businessType === businessType);
    return stateOf(businessType, itsRules, onlineDevices);
  });
};
