import type { ImageSourcePropType } from 'react-native';
import { plainModel } from '#/core/productTypes';
import { store } from '#/core/store/store';
import { modelsByType } from './models';
import { deviceTypeAll, wimDevImgMap } from './pictures';

const { KIV, VUX, FEP, SWITCH } = modelsByType;
const LOQ58 = ['LQ5-P', 'LQ5F-P', 'LQ9-P', 'LQ9F-P'];
const LOQ24 = ['LQ16', 'LQ18-P', 'LQ24', 'LQ26-P'];

/** Models that some tools treat alike. */
export const deviceTypeList = {
  AP: [...KIV],
  /** `KOV` stands for the whole line of routers that are configured by command lines. */
  VU: [...VUX, 'KOV'],
  LOQ: [...LOQ58, ...LOQ24],
  FEP: [...FEP],
  /** Small switches that supply power. */
  LOQ58,
  /** Large switches, which can do DHCP snooping. */
  LOQ24,
  SWITCH: [...SWITCH],
  /** Need a certain firmware build before their roaming can be optimised. */
  unSupportRoamingAp: ['KIV20', 'KIV24', 'HUX30', 'ZO-E1', 'ZO-E2', 'ZO-E3', 'ZO-M1', 'ZO-M2', 'ZO-M3'],
} satisfies Record<string, string[]>;

/** Smart, cloud-managed and managed switches. */
export const switchProductType = { LOQ: 'LOQ', FEP: 'FEP', SWITCH: 'SWITCH' } as const;

const fallbacks = new Map<unknown, string>([
  ['AP', 'AP_default'],
  ['GATEWAY', 'VU_default'],
  ['SWITCH', 'switchLayer'],
]);

/** The picture of a model; an empty text for no model. */
export const deviceTypeImg = (model: string | null | undefined): ImageSourcePropType => {
  // An image element shows nothing for an empty text, though its type does not say so.
  if (!model) return '' as unknown as ImageSourcePropType;
  const name = plainModel(model);
  const { nimboAllDeviceTypeMap } = store.getState().deviceTypeMap;
  const picture =
    wimDevImgMap.get(name) ??
    deviceTypeAll.get(name) ??
    deviceTypeAll.get(fallbacks.get(nimboAllDeviceTypeMap?.[name]?.commonType) ?? 'unknown');
  return picture?.source as ImageSourcePropType;
};
