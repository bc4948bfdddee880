import { isPort, type PanelPlace, type SwitchPort, type SwitchSlot } from '#/services/switch/SwitchPort';
import type { SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';

/** A port with what the scene pages note on it. */
export type ScenePort = SwitchPort & {
  /** -1: free; else the mark of the item that has taken it. */
  portSelectStatus?: number;
  /** The cloud has recognised a device on it. */
  isAutoRecognition?: boolean;
  /** A device of ours hangs on it, or it leads up: it carries every VLAN. */
  hasLinkTolvarDev?: boolean;
};

/** A switch with its front panel, as the scene pages work on it. */
export type SceneSwitch = {
  serialNumber: string;
  productClass?: string;
  productType?: string;
  commonType?: string;
  softwareVersion?: string;
  localIp?: string;
  /** "1": VLANs can be configured; "0": plug and play. */
  loqVlanMode?: '1' | '0';
  loqVlanList?: { vlanId: number | string }[];
  loqPortsList?: (Pick<SwitchSlot, 'slot' | 'status'> & { data?: PanelPlace[][] })[];
};

type Model = Partial<Pick<SceneSwitch, 'productClass' | 'productType'>>;

/** One with a command line and pages of its own. Its ports carry the VLANs that they are given, and no others. */
export const isManaged = ({ productClass = '' }: Model): boolean => productClass.includes('TAZ');

/** Among devices of all kinds. */
export const isManagedSwitch = (one: Model): boolean => isManaged(one) && !!one.productType?.includes('SWITCH');

export type SceneItem = SceneBusinessItem | SceneApplicationItem;

/** What stands on a port that an item has taken. */
export const markOf = ({ keyId }: Pick<SceneItem, 'keyId'>): number => keyId + 10;

export const FREE = -1;

export const portsOf = ({ loqPortsList }: SceneSwitch): ScenePort[] =>
  (loqPortsList ?? []).flatMap(({ data }) => (data ?? []).flat().filter(isPort));

/** The switch with its ports changed; it itself stays as it was. */
export const withPorts = <S extends SceneSwitch>(one: S, change: (port: ScenePort) => ScenePort): S => ({
  ...one,
  loqPortsList: one.loqPortsList?.map((slot) => ({
    ...slot,
    data: slot.data?.map((row) => row.map((place) => (isPort(place) ? change(place) : place))),
  })),
});
