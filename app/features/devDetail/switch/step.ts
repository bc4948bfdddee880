import type { StopFlag } from '#/core/helpers/time';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { TrafficException } from '#/services/switch/cloud/care';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import type { RouteAbility, SwitchPort } from '#/services/switch/SwitchPort';
import type { Panel } from './readPanel';
import type { SwitchInUse } from './switchInUse';

/** Further fields of ports, by their `port`. */
type ByPort = Record<number, Partial<SwitchPort>>;

/** What is read beside the panel, part by part. A part that can't be read stays as it was. */
export type Details = {
  devices: DeviceRecord[];
  links: ByPort;
  traffic: ByPort;
  settings: ByPort;
  marks: ByPort;
  power?: Panel['power'];
  /** What the switch can do on layer 3. */
  routeAbility?: RouteAbility;
  isEnableLoop?: boolean;
  /** Unusual traffic in the network. */
  exceptions: TrafficException[];
  vlanMode?: VlanMode | 'onlyRead';
  /** The scene that the cloud has set up; empty if there is none. */
  scene?: string;
};

export const noDetails: Details = { devices: [], links: {}, traffic: {}, settings: {}, marks: {}, exceptions: [] };

/** Reads a part of the details. */
export type Step = (device: SwitchInUse, panel: Panel, stopFlag: StopFlag) => Promise<Partial<Details>>;

/** Returns fields of ports by the number of the port. Rows without a number are left out. */
export const byPort = <Row>(
  rows: Row[],
  portOf: (row: Row) => number | undefined,
  fieldsOf: (row: Row) => Partial<SwitchPort>,
) =>
  Object.fromEntries(
    rows.flatMap((row) => (portOf(row) === undefined ? [] : [[portOf(row), fieldsOf(row)]])),
  ) as ByPort;
