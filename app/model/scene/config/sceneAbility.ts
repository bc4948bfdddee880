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

const judge = (businessType: string, entries: SceneAbility[], online: DeviceRecord[]): SceneBusinessState => {
  const state = { businessType, enable: false, needUpdate: false };
  for (const { softwareVersion, productType, deviceRole, relateDeviceType } of entries) {
    if (softwareVersion === 'NA') continue;
    state.enable = !relateDeviceType?.length || online.some((device) => relateDeviceType.includes(device.productType));
    if (softwareVersion === 'ALL') break;
    state.needUpdate ||= online.some(
      (device) =>
        device.productType === productType &&
        roles[layerNameOf(device.devMode)] === deviceRole &&
        !judgeNewVersion(device.softwareVersion, Number(softwareVersion)),
    );
  }
  return state;
};

/** Returns which kinds of business the network can have. `abilities`: the cloud's rules, by "<product type>_<role>". */
export const judgeAbilities = (
  found: SceneTopoRole[],
  abilities: Record<string, SceneAbility[]>,
  online: DeviceRecord[],
): SceneBusinessState[] => {
  const kinds = new Set(found.map(({ productType, deviceRole }) => `${productType}_${deviceRole}`));
  const entries = [...kinds].flatMap((kind) => abilities[kind] ?? []);
  const types = new Set(entries.map(({ businessType }) => businessType));
  return [...types].map((type) =>
    judge(
      type,
      entries.filter(({ businessType }) => businessType === type),
      online,
    ),
  );
};
