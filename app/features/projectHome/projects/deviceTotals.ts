import type { Family } from '#/core/productTypes';
import { getMixProductTypeNum } from '#/model/catalog/deviceKinds';
import type { MixSceneData, NetworkRecord } from '#/model/store/NetworkRecord';
import { isStateKnown, type TypeCount, typeCount } from './projectState';

type Totals = Record<`${Family}${'Online' | 'Offline' | 'NeverOnline' | ''}Total`, number>;

const counts = Object.keys(getMixProductTypeNum([])) as (keyof MixSceneData)[];
const fieldOf = (count: keyof MixSceneData) => (count.endsWith('Total') ? count : `${count}Total`) as keyof Totals;
const fields = counts.map((count) => [count, fieldOf(count)] as const);

/** How many devices of each family the networks have together, by state. */
export const _countMyDeviceNum = (networks: Pick<NetworkRecord, 'mixSceneData'>[]): Totals => {
  const totals = Object.fromEntries(fields.map(([, field]) => [field, 0])) as Totals;
  for (const { mixSceneData } of networks) {
    if (mixSceneData) for (const [count, field] of fields) totals[field] += mixSceneData[count] ?? 0;
  }
  return totals;
};

const kinds: [commonType: string, icon: string, families: Family[]][] = [
  ['GATEWAY', 'gateway_new', ['kumaGateway', 'vanloGateway']],
  ['SWITCH', 'switch_new', ['kumaSwitch', 'vanloSwitch']],
  ['AP', 'ap_new', ['kumaAp', 'vanloAp']],
  ['QO', 'wuxianluyou', ['wifiRouter', 'homeRouter']],
];

/** The same as it is shown: by kind of device, without kinds that the networks lack. */
export const totalCounts = (networks: NetworkRecord[]): TypeCount[] => {
  // For shared networks the cloud only returns the list of types.
  const mixSceneData = getMixProductTypeNum(networks.flatMap(({ productTypeCountList = [] }) => productTypeCountList));
  const totals = _countMyDeviceNum([{ mixSceneData }]);
  const isKnown = networks.every((network) => isStateKnown(network));
  const sum = (families: Family[], state: 'Online' | '') =>
    families.reduce((count, family) => count + totals[`${family}${state}Total`], 0);
  return kinds
    .map(([commonType, icon, families]) =>
      typeCount(commonType, icon, isKnown, sum(families, 'Online'), sum(families, '')),
    )
    .filter(({ online, total = online }) => total);
};
