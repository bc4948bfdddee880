import type { SceneConfigRecord } from '#/services/cloud/sceneRecord';

// What the phone keeps of scenes, each list whole under its key.

/** A row of "sceneSelectedList": one for each network. */
export type SceneSelectedEntry = {
  lnid: string;
  scene: string;
  /** Absent until the user has seen the choice of scenes for the network. */
  hasEnterSceneSelector?: boolean;
};

/** A row of "localSceneCfgList": how a network was set up by the first version of the scenes. */
export type FirstSceneConfig = SceneConfigRecord & {
  nimboGroupId?: number | string;
  ssidCfg?: {} & Partial<Record<'guest' | 'vip' | 'room', { vlanId?: number | string }>>;
  lanCfg?: { vlanid: number | string; ipstart: string; limit: number | string; netmask: string; lastaddr?: string }[];
  vlanCfg?: Partial<Record<'officeVlan' | 'hotelVlan' | 'officeWireVlan', number | string>>;
  wanCfg?: object[];
  aclCfg?: object[];
  udpFlowCfg?: { ip_group?: unknown; effective?: unknown }[];
  portVlan?: object;
  apLanCfg?: object;
  staRange?: { type: string; ipRange: { ipStart: string; ipEnd: string; netmask: string }[] }[];
};
