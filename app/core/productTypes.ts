/** The broad kind that the cloud tells beside a product type; `QO` are routers. */
type CommonType = 'GATEWAY' | 'QO' | 'AC' | 'SWITCH' | 'AP';

/** What a network may mix: `kuma` devices run the maker's enterprise system, `vanlo` ones the other. */
export type Family =
  'kumaAp' | 'vanloAp' | 'homeRouter' | 'wifiRouter' | 'kumaSwitch' | 'vanloSwitch' | 'kumaGateway' | 'vanloGateway';

export type ProductType = {
  /** A type without one is a kind of its own. */
  commonType?: CommonType;
  family?: Family;
  /** How a device works that doesn't tell its mode. */
  mode?: 'ROUTER' | 'AC' | 'SWITCH' | 'AP' | 'PYK';
  /** What a network's record counts it as: `totalGateway`, `onlineGateway` and so on. */
  countedAs?: 'Gateway' | 'ZOQ' | 'PEQ' | 'Ac' | 'Switch' | 'Ap' | 'Bridge';
  /** What a device is called that tells this type as its `product`. */
  label?: 'gateway' | 'wirelessRouter' | 'homeRouter' | 'ac' | 'switch' | 'ap';
};

/** What each product type is, in the order in which lists show them. The models of each stand in `model/catalog/`. */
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

/** Whether the type belongs to that broad kind or family: `isOf('WIM', 'homeRouter')`. */
export const isOf = (productType: string, group: CommonType | Family): boolean => {
  const { commonType, family } = productTypes.get(productType) ?? {};
  return commonType === group || family === group;
};

export const typesOf = (group: CommonType | Family): string[] =>
  [...productTypes.keys()].filter((productType) => isOf(productType, group));

/** What the column says of the first type whose name the text contains: devices write more around it. */
export const columnWithin = <Column extends keyof ProductType>(text: string, column: Column): ProductType[Column] =>
  rows.find(([type, row]) => row[column] && text.includes(type))?.[1][column];

/** A model as the catalogue names it: some devices put the maker's "QK-" in front. */
export const plainModel = (model: string): string => model.replace('QK-', '');

/** The one gateway with radios of its own, which is shown as a wireless router. */
export const WIRELESS_ROUTER_GATEWAY_MODEL = 'VU60W';

const rank = new Map(rows.map(([type], i) => [type, i]));
const rankOf = ({ productType }: { productType: string }) => rank.get(productType) ?? rows.length;

export const byTypeOrder = (a: { productType: string }, b: { productType: string }): number => rankOf(a) - rankOf(b);
