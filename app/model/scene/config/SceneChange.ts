import { CompareTwoObj } from '#/core/helpers/data';
import type { SceneDeviceConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneSwitch } from './SceneSwitch';
import type { IptvItem, SceneApplicationItem, SceneBusinessItem, SceneWorkConfig } from './SceneWorkConfig';

// A scene as a whole, before and after a user has edited it on its page.

/** The mark of television on a gateway's port. */
export const IPTV_MARK = 2;

/** A VLAN of the gateway, with a mark for each LAN port: "-1" untagged, "1" tagged, "0" no member. */
export type GatewayVlan = { vlan: number | string; port: (string | number)[] };

/** A scene as its page shows and edits it. */
export type SceneView = Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> & {
  /** Switches, with the marks of the businesses on their ports. */
  loqDevList: SceneSwitch[];
  /** The marks on the gateway's LAN ports. Empty if a router leads whose ports can't be divided into VLANs. */
  vuPortSelected: number[];
  /** The numbers that users see for these ports. */
  lanPortIdList?: number[];
};

export type SceneChange = {
  /** The scene as the devices have it. */
  before: SceneView;
  /** The scene as the user has left it. */
  after: SceneView;
  /** The same as the cloud returns it, with all that the page doesn't show. */
  current: {
    gateway: SceneDeviceConfig;
    switches: SceneDeviceConfig[];
    vlans: SceneVlanDhcpConf[];
    ports: GatewayVlan[];
    /** How many plans the cloud has received. */
    planCount?: number;
  };
};

/** What has a VLAN. */
export type Business = SceneBusinessItem | IptvItem;

/** Returns the items that are set up on the devices. */
export const activeItemsOf = <T extends { enable: boolean; isOpen: boolean }>(items: T[]) =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

export const applicationOf = <K extends SceneApplicationItem['key']>({ applicationList }: SceneView, key: K) =>
  applicationList.find((item): item is Extract<SceneApplicationItem, { key: K }> => item.key === key && item.enable);

export const televisionOf = (view: SceneView): IptvItem | undefined => {
  const television = applicationOf(view, 'iptv');
  return television?.isOpen ? television : undefined;
};

export const wifisAndWiredNetworksOf = (view: SceneView): SceneBusinessItem[] =>
  activeItemsOf([...view.wirelessList, ...view.lineNetList]);

/** Returns what can have ports of its own: wired networks and television. */
export const wiredNetworksAndTelevisionOf = (view: SceneView): Business[] => {
  const television = televisionOf(view);
  return [...activeItemsOf(view.lineNetList), ...(television ? [television] : [])];
};

/** Returns everything that has a VLAN. */
export const allBusinessesOf = (view: SceneView): Business[] => [
  ...activeItemsOf(view.wirelessList),
  ...wiredNetworksAndTelevisionOf(view),
];

/** Whether two versions of a business have the same values in these fields. */
export const haveSame = <T extends object>(item: T | undefined, otherItem: T | undefined, ...fields: (keyof T)[]) =>
  !!item && !!otherItem && fields.every((field) => CompareTwoObj({ it: item[field] }, { it: otherItem[field] }));

/** Pairs each business with itself before the change. One that was added or deleted has only one side. */
export const pairsOf = <T extends Business>(before: T[], after: T[]): { oldBusiness?: T; newBusiness?: T }[] => {
  const findIn = (businesses: T[], { keyId }: T) => businesses.find((business) => business.keyId === keyId);
  return [
    ...after.map((newBusiness) => ({ oldBusiness: findIn(before, newBusiness), newBusiness })),
    ...before.filter((oldBusiness) => !findIn(after, oldBusiness)).map((oldBusiness) => ({ oldBusiness })),
  ];
};
