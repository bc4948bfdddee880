import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { I18n } from '#/core/text/I18n';

/** A scene that a network can be set up for. */
export type SceneListEntry = {
  key: string;
  /** In the current language. */
  readonly name: string;
  /** The cloud's scene type. */
  nimboKey: string;
};

const scene = (key: string, nimboKey: string): SceneListEntry => ({
  key,
  nimboKey,
  get name() {
    return nimboKeyMapSceneTypeName(nimboKey);
  },
});

/** In the order in which they are offered. */
export const allSceneList: readonly SceneListEntry[] = [
  scene('home', 'VILLA'),
  scene('hotel', 'HOTEL'),
  scene('office', 'SMB'),
  scene('store', 'STORE'),
  scene('supermarket', 'SUPERMARKET'),
  scene('chain', 'CHAIN'),
  scene('edu', 'EDU'),
  scene('apartment', 'APARTMENT'),
  scene('dewelling', 'DEWELLING'),
  scene('monitor', 'MONITOR'),
  scene('customize', 'COMMON'),
];

/** Returns the key of the cloud's scene type, or undefined if the list doesn't have it. */
export const sceneKeyOf = (sceneType?: string): string | undefined =>
  allSceneList.find(({ nimboKey }) => nimboKey === sceneType)?.key;

const DEFAULT_SCENE_INDEX = 2;

/**
 * Returns the index of the scene to preselect: the network's own, or the default if it has none or only the general
 * one.
 */
export const preselectedIndexFor = (sceneType?: string): number => {
  const index = allSceneList.findIndex(({ nimboKey }) => nimboKey === sceneType);
  return index < 0 || sceneType === 'COMMON' ? DEFAULT_SCENE_INDEX : index;
};

/** The scene of the home editions. It isn't the "VILLA" of the installers. */
export const smartSceneList = [{ key: 'home', nimboKey: 'DEWELLING' }] as const;

/** The programmes that a network can offer beside Wi-Fi and cables, with the cloud's ids. */
export const sceneProgramKeyList = {
  base: {
    key: 'base_network',
    get name() {
      return I18n.t('NetSceneSmart.baseNetwork');
    },
    scVersion: 1,
  },
  longOffice: { key: 'remote_work' },
  cloudPrint: { key: 'cloud_print' },
  visitorWiFi: { key: 'guest_ssid' },
  iptv: { key: 'iptv' },
  ipManager: { key: 'ip_manage' },
  customTunnel: { key: 'custom_tunnel' },
  scanLinkWiFi: { key: 'wifi_qr_code' },
  onlineGuard: { key: 'online_guard' },
  mllb: { key: 'mllb' },
  bandwidthMonitoring: { key: 'bandwidth_monitoring' },
  policyRoute: { key: 'route_map' },
  smartCommunity: { key: 'smart_community' },
  highDensityLumo: { key: 'high_density' },
  smartFlowControl: { key: 'smart_flow_control' },
  loopPrevention: { key: 'loop_prevention' },
  nvrLogin: { key: 'nvr_login' },
  /** Cameras: the group of loop prevention and recorders. */
  cctv: { key: 'cctv' },
  /** No programme: the row that changes the scene. */
  set: { key: 'setting' },
} as const;
