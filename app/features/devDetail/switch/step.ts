import type { StopFlag } from '#/core/helpers/time';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import type { RouteAbility, SwitchPort } from '#/services/switch/SwitchPort';
import type { Panel } from './readPanel';
import type { SwitchInUse } from './switchInUse';

/** What else is known of ports, by their `port`. */
type ByPort = Record<number, Partial<SwitchPort>>;

/** What is read beside the panel, each part when its time has come. A part that can't be read stays as it was. */
export type Details = {
  devices: DeviceRecord[];
  links: ByPort;
  traffic: ByPort;
  settings: ByPort;
  marks: ByPort;
  power?: Panel['power'];
  /** What it can do on layer 3. */
  routeAbility?: RouteAbility;
  isEnableLoop?: boolean;
  vlanMode?: VlanMode | 'onlyRead';
  /** As what a scene programme has set the network up; empty when none has. */
  scene?: string;
};

export const noDetails: Details = { devices: [], links: {}, traffic: {}, settings: {}, marks: {} };

export type Step = (device: SwitchInUse, panel: Panel, stopFlag: StopFlag) => Promise<Partial<Details>>;

export const byPort = <Row>(
  rows: Row[],
  portOf: (row: Row) => number | undefined,
  toFacts: (row: Row) => Partial<SwitchPort>,
) =>
  Object.fromEntries(rows.flatMap((row) => (portOf(row) === undefined ? [] : [[portOf(row), toFacts(row)]]))) as ByPort;
