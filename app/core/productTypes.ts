/** The general kind that the cloud sends with a product type. `QO` are routers. */
type CommonType = 'GATEWAY' | 'QO' | 'AC' | 'SWITCH' | 'AP';

/**
 * Some tools don't serve a network that mixes families. `kuma` devices run the maker's enterprise
 * system, `vanlo` devices the other one.
 */
export type Family =
  'kumaAp' | 'vanloAp' | 'homeRouter' | 'wifiRouter' | 'kumaSwitch' | 'vanloSwitch' | 'kumaGateway' | 'vanloGateway';

export type ProductType = {
  /** A type without it is a kind of its own. */
  commonType?: CommonType;
  family?: Family;
  /** The mode of devices that don't report theirs. */
  mode?: 'ROUTER' | 'AC' | 'SWITCH' | 'AP' | 'PYK';
  /** The name under which a network's record counts it, as in `totalGateway` and `onlineGateway`. */
  countedAs?: 'Gateway' | 'ZOQ' | 'PEQ' | 'Ac' | 'Switch' | 'Ap' | 'Bridge';
  /** The name on screen for devices that report this type as their `product`. */
  label?: 'gateway' | 'wirelessRouter' | 'homeRouter' | 'ac' | 'switch' | 'ap';
};

/** All product types, in the order in which lists show them. Their models are in `model/catalog/`. */
const table: Record<string, ProductType> = {
  // Gateways: of the kuma system, its command-line routers, and those of vanlo
  GATEWAY: { commonType: 'GATEWAY', family: 'kumaGateway', mode: 'ROUTER' },
  KOV: { commonType: 'GATEWAY', family: 'kumaGateway' },
  VUX: { commonType: 'GATEWAY', family: 'vanloGateway', mode: 'ROUTER', countedAs: 'Gateway', label: 'gateway' },
  VU: { commonType: 'GATEWAY', family: 'vanloGateway', mode: 'ROUTER', label: 'gateway' },
  // Wireless routers, then home routers, of which WIM can also be a wireless bridge
  ZOQ: { commonType: 'QO', family: 'wifiRouter', mode: 'ROUTER', countedAs: 'ZOQ', label: 'wirelessRouter' },
  QO: { commonType: 'QO', family: 'wifiRouter', mode: 'ROUTER' },
  PEQ: { commonType: 'QO', family: 'homeRouter', mode: 'ROUTER', countedAs: 'PEQ', label: 'homeRouter' },
  WIM: { commonType: 'QO', family: 'homeRouter', countedAs: 'PEQ', label: 'homeRouter' },
  // Access controllers: of kuma, the cloud's own, and of vanlo
  AC: { commonType: 'AC', countedAs: 'Ac' },
  HUZ: { commonType: 'AC' },
  DUX: { commonType: 'AC', mode: 'AC', countedAs: 'Ac', label: 'ac' },
  // Switches: managed, cloud-managed, smart
  SWITCH: { commonType: 'SWITCH', family: 'kumaSwitch', mode: 'SWITCH', countedAs: 'Switch' },
  FEP: { commonType: 'SWITCH', family: 'vanloSwitch', mode: 'SWITCH', countedAs: 'Switch', label: 'switch' },
  LOQ: { commonType: 'SWITCH', family: 'vanloSwitch', mode: 'SWITCH', countedAs: 'Switch', label: 'switch' },
  // Access points: of kuma, and those of vanlo for ceilings and for walls and outdoors
  AP: { commonType: 'AP', family: 'kumaAp', mode: 'AP', countedAs: 'Ap', label: 'ap' },
  KIV: { commonType: 'AP', family: 'vanloAp', mode: 'AP', countedAs: 'Ap', label: 'ap' },
  HUX: { commonType: 'AP', family: 'vanloAp', mode: 'AP', countedAs: 'Ap', label: 'ap' },
  // Wireless bridges
  PYK: { mode: 'PYK', countedAs: 'Bridge' },
};

const rows = Object.entries(table);

export const productTypes: ReadonlyMap<string, ProductType> = new Map(rows);

/** Returns whether the type belongs to that kind or family: `isOf('WIM', 'homeRouter')`. */
export const isOf = (productType: string, group: CommonType | Family): boolean => {
  const { commonType, family } = productTypes.get(productType) ?? {};
  return commonType === group || family === group;
};

export const typesOf = (group: CommonType | Family): string[] =>
  [...productTypes.keys()].filter((productType) => isOf(productType, group));

/** Returns the column of the first type whose name occurs in the text: devices report more than the bare type. */
export const columnWithin = <Column extends keyof ProductType>(text: string, column: Column): ProductType[Column] =>
  rows.find(([type, row]) => row[column] && text.includes(type))?.[1][column];

/** Removes the "QK-" that some devices put before their model. */
export const plainModel = (model: string): string => model.replace('QK-', '');

/** The only gateway with Wi-Fi of its own. It is shown as a wireless router. */
export const WIRELESS_ROUTER_GATEWAY_MODEL = 'VU60W';

const rank = new Map(rows.map(([type], i) => [type, i]));
const rankOf = ({ productType }: { productType: string }) => rank.get(productType) ?? rows.length;

export const byTypeOrder = (a: { productType: string }, b: { productType: string }): number => rankOf(a) - rankOf(b);
