import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';

/** The maker's models by type, as `plainModel` returns them. `productTypes` says what each type is. */
export const modelsByType = {
  /** `-P` marks those that supply power. */
  VUX: ['VU31', 'VU32', 'VU50-P', WIRELESS_ROUTER_GATEWAY_MODEL],
  /** The `KOV` line is configured by command lines. */
  GATEWAY: ['KOV100', 'KOV200', 'KOV200-P', 'KOV400-P', 'GAR20', 'GOX40'],
  KIV: ['KIV20', 'KIV24', 'KIV40', 'KIV60'],
  HUX: ['HUX30', 'HUX50', 'HUX70'],
  AP: ['AP-K2', 'AP-K4', 'AP-K6'],
  DUX: ['DUX10', 'DUX30'],
  HUZ: ['HOV10'],
  AC: ['AC-K10'],
  ZOQ: ['ZOQ12', 'ZOQ18'],
  PEQ: ['ZO-E1', 'ZO-E2', 'ZO-E3', 'ZO-M1', 'ZO-M2', 'ZO-M3', 'ZO-S1', 'ZO-S2'],
  WIM: ['ZO-K1'],
  LOQ: ['LQ5', 'LQ5-P', 'LQ5F-P', 'LQ6-P', 'LQ8', 'LQ9-P', 'LQ9F-P', 'LQ10-P', 'LQ16', 'LQ18-P', 'LQ24', 'LQ26-P'],
  /** The digits are the series and the number of ports, as in `SWITCH`. */
  FEP: [
    ...['FEP108', 'FEP108-P', 'FEP116', 'FEP116-P', 'FEP124', 'FEP124-P', 'FEP148', 'FEP148-P'],
    ...['FEP208', 'FEP208-P', 'FEP216', 'FEP216-P', 'FEP224', 'FEP224-P', 'FEP248', 'FEP248-P'],
    ...['FEP312', 'FEP324', 'FEP348'],
  ],
  /** The last two are chassis. */
  SWITCH: [
    ...['TAZ208', 'TAZ208-P', 'TAZ216', 'TAZ216-P', 'TAZ224', 'TAZ224-P', 'TAZ248', 'TAZ248-P'],
    ...['TAZ308', 'TAZ308-P', 'TAZ316', 'TAZ316-P', 'TAZ324', 'TAZ324-P', 'TAZ348', 'TAZ348-P'],
    ...['TAZ508', 'TAZ508-P', 'TAZ516', 'TAZ516-P', 'TAZ524', 'TAZ524-P', 'TAZ548', 'TAZ548-P'],
    ...['TAZ512', 'TAZ806', 'TAZ810'],
  ],
  /** A bridge reports its model as `dev_type`. */
  PYK: ['PYK01', 'PYK02', 'PYK20', 'PYK50', 'PYK80', 'PYK300'],
} as const;

// Models that are treated in their own way.
/** Sent to the cloud for a network whose main device isn't known. */
export const DEFAULT_GATEWAY_MODEL = 'VU32';
/** Prefixes of the gateway models whose page has a tab of ports. */
export const PORT_TAB_FAMILIES = ['KOV', 'GOX'];
/** Gateways whose page shows which VLAN each LAN port carries. */
export const VLAN_PIECE_MODELS = ['VU50-P'];
export const CHASSIS_SWITCH_MODELS = ['TAZ806', 'TAZ810'];
/** Access points that can measure how densely they stand. */
export const DENSITY_TEST_AP_MODELS = ['KIV60'];
/** The access point that can carry an IPTV line. */
export const IPTV_AP_MODEL = 'HUX30';
/** Bridges whose distance can be set. */
export const DISTANCE_BRIDGE_MODELS = ['PYK50', 'PYK80', 'PYK300'];
export const LONG_RANGE_BRIDGE_MODELS = ['PYK300'];
/** Bridges that are set up in a project of the old kind. */
export const LEGACY_BRIDGE_MODELS = ['PYK01', 'PYK02'];

/** A port on a front panel, or null for the gap between two groups. */
export type PanelPort = { name: string; poe: boolean } | null;

type Speed = 'Fa' | 'Gi';
const ports = (speed: Speed, numbers: number[], poe: boolean): PanelPort[] =>
  numbers.map((n) => ({ name: `${speed}${n}`, poe }));
const fibre = (...numbers: number[]): PanelPort[] => numbers.map((n) => ({ name: `Gi${n}F`, poe: false }));
const numbersUpTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1);

/**
 * Returns two rows of copper ports, odd numbers above even ones, in groups with a gap between them. `lowerEnd`: what
 * follows them in the lower row.
 */
const twoRows = (count: number, groupSize: number, poe: boolean, ...lowerEnd: PanelPort[]) => {
  const inGroups = (numbers: number[]) =>
    numbers.flatMap((number, index) => {
      const port = ports('Gi', [number], poe);
      return index && index % groupSize === 0 ? [null, ...port] : port;
    });
  const upperRow = inGroups(numbersUpTo(count).filter((number) => number % 2 === 1));
  const lowerRow = inGroups(numbersUpTo(count).filter((number) => number % 2 === 0));
  return [upperRow, [...lowerRow, ...lowerEnd]];
};

const GAP = null;

/** The front panels of the smart switches, first row on top. */
export const loqPortListMap: Record<string, { ports: PanelPort[][] }> = {
  LQ5: { ports: [[...ports('Gi', numbersUpTo(4), false), GAP, ...ports('Gi', [5], false)]] },
  'LQ5-P': { ports: [[...ports('Gi', numbersUpTo(4), true), GAP, ...ports('Gi', [5], false)]] },
  'LQ5F-P': { ports: [[...ports('Fa', numbersUpTo(4), true), GAP, ...ports('Fa', [5], false)]] },
  'LQ6-P': {
    ports: [[...ports('Gi', numbersUpTo(4), true), GAP, ...ports('Gi', [5], false), GAP, ...ports('Gi', [6], false)]],
  },
  LQ8: { ports: [ports('Gi', numbersUpTo(8), false)] },
  'LQ9-P': { ports: [[...ports('Gi', numbersUpTo(8), true), GAP, ...ports('Gi', [9], false)]] },
  'LQ9F-P': { ports: [[...ports('Fa', numbersUpTo(8), true), GAP, ...ports('Gi', [9], false)]] },
  'LQ10-P': {
    ports: [[...ports('Gi', numbersUpTo(8), true), GAP, ...ports('Gi', [9], false), GAP, ...ports('Gi', [10], false)]],
  },
  LQ16: { ports: twoRows(16, 4, false) },
  'LQ18-P': { ports: twoRows(16, 4, true, GAP, GAP, GAP, GAP, ...fibre(17, 18)) },
  LQ24: { ports: twoRows(24, 4, false) },
  'LQ26-P': { ports: twoRows(24, 6, true, ...fibre(25, 26)) },
};
