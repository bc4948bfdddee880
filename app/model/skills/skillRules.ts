import { typesOf } from '#/core/productTypes';
import type { LayerName } from '#/model/topology/TopoLayer';
import type { SkillName } from './skillNames';

/**
 * What holds for the device that a rule looks at: `online`, the phone's platform, how the network may be managed
 * (`localOnly` and `remoteOnly`), `oneAccessPoint` if there is only one and no gateway, and `leading` if the device's
 * type leads the network.
 */
export type ContextTag = 'online' | 'leading' | 'localOnly' | 'remoteOnly' | 'oneAccessPoint' | (string & {});

type SkillRule = {
  /** The rule applies if the context has all of these. */
  rules?: ContextTag[];
  /** The rule applies only to devices in this layer. */
  layerName?: LayerName;
  /** Takes the skill from the whole network. */
  forbidden?: boolean;
  content: SkillName;
};

const gateways = typesOf('vanloGateway');
const kumaGateways = typesOf('kumaGateway');
const routers = typesOf('QO');
const wifiRouters = typesOf('wifiRouter');
const homeRouters = typesOf('homeRouter');
const aps = typesOf('AP');
const vanloAps = typesOf('vanloAp');
const switches = typesOf('SWITCH');
const controllers = typesOf('AC');
const allTypes = [...gateways, ...kumaGateways, ...routers, ...aps, ...switches, ...controllers];

const online: ContextTag[] = ['online'];
const onSite: ContextTag[] = ['online', 'localOnly'];

/** Each row gives its skills to networks that have one of the product types. */
const rows: [productTypes: string[], skills: SkillName[], when?: Omit<SkillRule, 'content'>][] = [
  [allTypes, ['reboot', 'configKestroPassword', 'remoteKestro', 'upgrade'], { rules: online }],
  [allTypes, ['diagnoise', 'netScore', 'smartCheck', 'cloudPrint'], { rules: online }],
  // The cloud shows these of offline devices, too.
  [allTypes, ['offlineCheck', 'monitoring', 'realTopo']],

  [
    [...gateways, ...kumaGateways, ...routers, 'KIV'],
    ['wanControl', 'lanControl'],
    { rules: online, layerName: 'gwLayer' },
  ],
  // A single access point becomes the router once it has an Internet line.
  [['KIV'], ['wanControl', 'lanControl'], { rules: [...online, 'oneAccessPoint'] }],
  [[...gateways, ...routers], ['blockApp'], { rules: online, layerName: 'gwLayer' }],
  [[...gateways, ...wifiRouters], ['flowControl'], { rules: online, layerName: 'gwLayer' }],
  // The main device keeps these settings. It may be an access point.
  [[...gateways, ...routers, ...vanloAps], ['internetAccess', 'timedReboot'], { rules: online }],
  [[...gateways, ...kumaGateways], ['vpnConfig', 'sceneGateWay'], { rules: online }],
  [[...gateways, ...kumaGateways, ...aps], ['maintenance'], { rules: online }],

  [[...aps, ...routers, ...controllers], ['configWifi', 'countryCode'], { rules: online }],
  // One gateway has radios, and the others keep the Wi-Fi settings for the access points.
  [gateways, ['configWifi'], { rules: online }],
  [[...aps, ...routers], ['channelOptimize', 'fiveGfirst', 'staBwList'], { rules: online }],
  [[...aps, ...routers, ...gateways, ...controllers], ['speedTest', 'netTest'], { rules: onSite }],
  [[...aps, ...homeRouters], ['netRoaming'], { rules: onSite, layerName: 'apLayer' }],
  [['KIV', 'WIM'], ['roamingTuning'], { rules: online, layerName: 'apLayer' }],
  [aps, ['sceneAP'], { rules: online, layerName: 'apLayer' }],
  // The controller spreads the clients. The tool itself says if it is offline.
  [['DUX'], ['staLoadBalance']],

  [switches, ['loopCheck', 'dhcpSnooping'], { rules: online }],
  [['LOQ'], ['loqConflictCheck'], { rules: online }],
  [[...switches, ...gateways], ['showCamera'], { rules: online }],

  [['AP', 'AC', 'SWITCH', ...kumaGateways], ['mixNet']],
  // An enterprise controller that leads the network hands clients over by rules of its own.
  [['AC'], ['roamingTuning'], { rules: [...online, 'leading'], forbidden: true }],
];

export const skillRules = new Map<string, SkillRule[]>();
for (const [productTypes, skills, when] of rows) {
  for (const type of productTypes) {
    skillRules.set(type, [...(skillRules.get(type) ?? []), ...skills.map((content) => ({ ...when, content }))]);
  }
}

/** What every network offers. */
export const alwaysGranted: SkillName[] = ['setNetworkName', 'reset', 'smartScene'];
/** Offered as well if the network can be managed on site. */
export const grantedLocally: SkillName[] = ['localMode', 'conflictCheck'];
/** Offered as well if the network can be managed through the cloud. */
export const grantedRemotely: SkillName[] = ['shareNet', 'addDevice', 'alarmOnOff', 'deliveryReport'];
