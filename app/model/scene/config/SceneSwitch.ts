import type { Only } from '#/services/Only';
import { isPort, type PanelSocket, type SwitchPort, type SwitchSlot } from '#/services/switch/SwitchPort';
import type { SceneApplicationItem, SceneBusinessItem } from './SceneWorkConfig';

/** A port with the marks of the scene pages. */
export type ScenePort = SwitchPort & {
  /** -1: free; else the mark of the item that has taken it. */
  portSelectStatus?: number;
  /** The user has just chosen it for that item. */
  isChosen?: boolean;
  /** The cloud has recognised a device on it. */
  isAutoRecognition?: boolean;
  /** One of our devices is connected, or it is the uplink: it must carry all VLANs. */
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
  loqPortsList?: (Pick<SwitchSlot, 'slot' | 'status'> & { data?: PanelSocket[][] })[];
};

type Model = Partial<Pick<SceneSwitch, 'productClass' | 'productType'>>;

/** Whether a switch has a command line and web pages of its own. Its ports carry only the VLANs that they are given. */
export const isManaged = ({ productClass = '' }: Model): boolean => productClass.includes('TAZ');

/** The same for devices of any kind. */
export const isManagedSwitch = (device: Model): boolean =>
  isManaged(device) && !!device.productType?.includes('SWITCH');

export type SceneItem = SceneBusinessItem | SceneApplicationItem;

/** Returns the number that marks the ports of a business: a Wi-Fi, a wired network or television. */
export const portMarkOf = ({ keyId }: Pick<SceneItem, 'keyId'>): number => keyId + 10;

export const FREE_PORT = -1;
/** The mark of a port that something has which the page doesn't list. */
export const TAKEN_PORT = 1;

export const portsOf = ({ loqPortsList }: SceneSwitch): ScenePort[] =>
  (loqPortsList ?? []).flatMap(({ data }) => (data ?? []).flat().filter(isPort));

/** Returns a copy of the switch with changed ports. */
export const withPorts = <S extends SceneSwitch, Port>(
  item: S,
  change: (port: ScenePort) => ScenePort & Only<keyof ScenePort, Port>,
): S => ({
  ...item,
  loqPortsList: item.loqPortsList?.map((slot) => ({
    ...slot,
    data: slot.data?.map((row) => row.map((socket) => (isPort(socket) ? change(socket) : socket))),
  })),
});
