import { isOf, plainModel, productTypes } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { leaderOf } from '#/model/devices/leader';
import type { MixSceneData, NetworkRecord } from '#/model/store/NetworkRecord';
import type { TopoLayer } from '#/model/topology/TopoLayer';
import { PORT_TAB_FAMILIES } from './models';

type Text = string | null | undefined;

/** The broad kind of a product type: `AP`, `GATEWAY`, `SWITCH`, `AC`, `QO`. An unknown type is its own kind. */
export const getCommonType = (productType: Text): string =>
  productTypes.get(productType?.toUpperCase() ?? '')?.commonType ?? productType ?? '';

// The kuma family: devices with the maker's enterprise operating system.

const runsKuma = (softwareVersion: Text) => !!softwareVersion?.includes('KUMA');

const isOfLine = (productClass: Text, lines: string[]) =>
  lines.some((line) => plainModel(productClass ?? '').startsWith(line));

/** A router that is configured by command lines. */
export const isKumaKov = (productClass: Text, softwareVersion: Text): boolean =>
  isOfLine(productClass, ['KOV']) && runsKuma(softwareVersion);

export const isKumaVU = (productType: Text, softwareVersion: Text): boolean =>
  getCommonType(productType) === 'GATEWAY' && runsKuma(softwareVersion);

export const isKumaAC = (productType: Text, softwareVersion: Text): boolean =>
  getCommonType(productType) === 'AC' && runsKuma(softwareVersion);

export const isKumaSwitch = (productType: Text, softwareVersion: Text): boolean =>
  getCommonType(productType) === 'SWITCH' && runsKuma(softwareVersion);

export const isKumaAp = (productType: Text, softwareVersion: Text, apMode?: Text): boolean =>
  getCommonType(productType) === 'AP' && runsKuma(softwareVersion) && apMode !== 'FIT';

/** An access point that an access controller manages. */
export const isKumaFitAP = (productType: Text, apMode: Text): boolean =>
  getCommonType(productType) === 'AP' && apMode === 'FIT';

/** Gateways whose page has a tab of ports. */
export const hasPortTab = (productClass: Text): boolean => isOfLine(productClass, PORT_TAB_FAMILIES);

// Networks that mix families

const families = [...productTypes.values()].flatMap(({ family }) => family ?? []);
const zeroCounts = Object.fromEntries(
  families.flatMap((family) => ['Online', 'Offline', 'NeverOnline', 'Total'].map((count) => [family + count, 0])),
) as MixSceneData;

type TypeRow = {
  type?: string;
  productType?: string;
  onlineCount?: number;
  offlineCount?: number;
  neverOnlineCount?: number;
  totalCount?: number;
};

/** The sums of a network's type list, or of the cloud's summaries, for each family. */
export const getMixProductTypeNum = (list: TypeRow[] | null | undefined): MixSceneData => {
  const sums = { ...zeroCounts };
  for (const row of list ?? []) {
    const family = productTypes.get(row.type ?? row.productType ?? '')?.family;
    if (!family) continue;
    sums[`${family}Online`] += row.onlineCount ?? 0;
    sums[`${family}Offline`] += row.offlineCount ?? 0;
    sums[`${family}NeverOnline`] += row.neverOnlineCount ?? 0;
    sums[`${family}Total`] += row.totalCount ?? 0;
  }
  return sums;
};

export type CountedNetwork = Pick<NetworkRecord, 'mixSceneData'> | null | undefined;

/** Whether the network has devices in any of these counts. False until its devices have been counted. */
const hasAny = (network: CountedNetwork, ...names: (keyof MixSceneData)[]) =>
  names.some((name) => (network?.mixSceneData?.[name] ?? 0) > 0);
const hasVanlo = (network: CountedNetwork) => hasAny(network, 'vanloApTotal', 'vanloSwitchTotal', 'vanloGatewayTotal');

export const isKumaApOnline = (network: CountedNetwork): boolean => hasAny(network, 'kumaApOnline');
export const isVanloApOnline = (network: CountedNetwork): boolean => hasAny(network, 'vanloApOnline');
export const isAllKumaAPOnline = (network: CountedNetwork): boolean =>
  isKumaApOnline(network) && !isVanloApOnline(network);
export const isMixAP = (network: CountedNetwork): boolean =>
  hasAny(network, 'kumaApTotal') && hasAny(network, 'vanloApTotal');
export const isMixWIMVanlo = (network: CountedNetwork): boolean =>
  hasAny(network, 'homeRouterTotal') && hasVanlo(network);
export const isMixWIMKumaAPLayer = (network: CountedNetwork): boolean =>
  hasAny(network, 'homeRouterTotal') && hasAny(network, 'kumaApTotal');
export const isMixSceneKumaVanlo = (network: CountedNetwork): boolean =>
  hasAny(network, 'kumaApTotal', 'kumaSwitchTotal', 'kumaGatewayTotal') && hasVanlo(network);

/** Why some tools do not serve this network; empty when they all do. */
export const getMixSceneTip = (network: CountedNetwork, _flag?: unknown): string =>
  isMixAP(network) || isMixWIMKumaAPLayer(network) ? I18n.t('mixScene.onsiteTip') : '';

// Devices at a network's exit

const familyOf = ({ productType }: { productType: string }): 'kuma' | 'home' | 'vanlo' =>
  productType === 'GATEWAY' ? 'kuma' : isOf(productType, 'homeRouter') ? 'home' : 'vanlo';

export const isGwLayerDeviceMix = (gwLayerDevices: DeviceRecord[] | null | undefined) => {
  const gatewayFamilies = new Set(gwLayerDevices?.map(familyOf));
  return {
    isMixGw: gatewayFamilies.has('kuma') && gatewayFamilies.has('vanlo'),
    isAllVanloGw: gatewayFamilies.size === 1 && gatewayFamilies.has('vanlo'),
  };
};

export const isMixSceneRoute = (layers: TopoLayer[] | null | undefined): boolean =>
  new Set(layers?.find((layer) => layer.name === 'gwLayer')?.members.map(familyOf)).size > 1;

export const isVU32VanloVUExist = (network: Pick<NetworkRecord, 'gwLayerDevices'> | null | undefined): boolean =>
  !!network?.gwLayerDevices?.some(({ productType }) => isOf(productType, 'vanloGateway'));

/** False when a home or wireless router leads the network. */
export const isNotQO = (network: Pick<NetworkRecord, 'mainProductType' | 'masterList'>): boolean =>
  getCommonType(leaderOf(network)?.productType ?? network.mainProductType) !== 'QO';
