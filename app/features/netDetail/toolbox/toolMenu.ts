import type { IconName } from '#/components/icon/Iconfont';
import { Constant } from '#/core/constants/Constant';
import { isOf } from '#/core/productTypes';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { IPTV_AP_MODEL } from '#/model/catalog/models';
import type { SkillName } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  loopsInCloud,
  noAccessRules,
  noBlocking,
  noController,
  noDensityPoint,
  noGatewayOnline,
  noInternetLine,
  noLan,
  noRemoteRouter,
  noSnoopingSwitch,
  noWallPoint,
  noWebAccess,
  type Obstacle,
  restartOnSite,
  routerOnSite,
} from './conditions';

/** The card in which a tool stands. */
type ToolModule = 'operation' | 'project' | 'advanced' | 'topology';

export type ToolMenuEntry = {
  key: ToolKey;
  name: string;
  icon_name: IconName;
  /** What the network has to offer. */
  requiredSkill: SkillName;
  module: ToolModule;
  newBadge?: string;
  /** The editions that show it. */
  appRegion: string;
  /** If the tool works only with one way of managing. */
  only?: 'onSite' | 'cloud';
  /** What it needs on site, too: a user who is signed in (`login`), or also that the cloud knows the network (`cloud`). */
  needs?: 'login' | 'cloud';
  /** It shows nothing before it has an answer, so that from afar it needs the cloud. */
  asksFirst?: true;
  /** It only changes things, so users who may only read can't use it. `inCloud`: nor on site. */
  changes?: true | 'inCloud';
  /** Only the network's owner may use it. */
  ownerOnly?: boolean;
  /** Why this network has it only with the other way of managing. */
  elsewhere?: Obstacle;
  obstacle?: Obstacle;
};

const everywhere = 'China,International';
type Extras = Pick<
  ToolMenuEntry,
  'only' | 'needs' | 'asksFirst' | 'changes' | 'ownerOnly' | 'elsewhere' | 'obstacle'
> & {
  name?: string;
  region?: string;
  badge?: string;
};
type Row = [key: string, icon: IconName, skill: SkillName, extras?: Extras];

const rows = {
  operation: [
    ['diagnoise', 'stethoscope', 'diagnoise', { name: 'networkDiagnoise' }],
    ['smartCheck', 'shield-check', 'smartCheck'],
    ['channelOptimize', 'tune-vertical', 'channelOptimize', { needs: 'cloud' }],
    ['zar', 'auto-fix', 'channelOptimize', { region: 'China', asksFirst: true, changes: 'inCloud' }],
    ['upgrade', 'update', 'upgrade', { name: 'networkUpgrade', needs: 'cloud', changes: 'inCloud' }],
    ['addDevice', 'qrcode-plus', 'addDevice', { only: 'cloud', needs: 'cloud', changes: true }],
    ['networkRestart', 'restart', 'reboot', { asksFirst: true, changes: true, elsewhere: restartOnSite }],
    ['networkTimeRestart', 'timer-refresh', 'timedReboot', { asksFirst: true }],
    ['openKestro', 'remote-desktop', 'remoteKestro', { changes: true, obstacle: noWebAccess }],
    ['netMonitoring', 'chart-line', 'monitoring'],
    ['deliveryReport', 'file-document', 'deliveryReport', { needs: 'cloud', changes: 'inCloud' }],
    ['shareNet', 'share-variant', 'shareNet', { needs: 'cloud', ownerOnly: true }],
    ['sendNet', 'send', 'shareNet', { needs: 'cloud', ownerOnly: true }],
    ['cloudPrint', 'printer', 'cloudPrint', { region: 'China', needs: 'cloud' }],
    ['speedTest', 'speedometer', 'speedTest', { only: 'onSite' }],
    ['netTest', 'clipboard-check', 'netTest', { name: 'networkTest', only: 'onSite', needs: 'login' }],
    ['netRoaming', 'walk', 'netRoaming', { only: 'onSite', needs: 'login' }],
    [
      'highDensityEnvTesting',
      'account-group',
      'netRoaming',
      { only: 'onSite', needs: 'cloud', obstacle: noDensityPoint },
    ],
  ],
  project: [
    ['projectName', 'pencil', 'setNetworkName', { needs: 'cloud', changes: 'inCloud' }],
    ['wifiManage', 'wifi-cog', 'configWifi'],
    ['devManagePsw', 'key', 'configKestroPassword', { changes: true }],
    ['alarmOnOff', 'bell-alert', 'alarmOnOff', { badge: 'isNew', needs: 'cloud' }],
    ['wanSet', 'earth', 'wanControl', { elsewhere: routerOnSite, obstacle: noInternetLine }],
    ['lanSet', 'lan', 'lanControl', { elsewhere: routerOnSite, obstacle: noLan }],
    ['countryCode', 'radio-tower', 'countryCode', { name: 'radioSettings', region: 'International' }],
    ['networkReset', 'delete-restore', 'reset', { only: 'onSite', asksFirst: true, changes: true }],
  ],
  advanced: [
    ['flowCtrl', 'gauge', 'flowControl', { obstacle: noGatewayOnline }],
    ['fiveGfirst', 'wifi-arrow-up', 'fiveGfirst', { badge: 'isBeta', needs: 'cloud' }],
    ['appBlock', 'apps', 'blockApp', { obstacle: noBlocking }],
    ['accessControl', 'account-lock', 'internetAccess', { obstacle: noAccessRules }],
    ['staBwList', 'account-cancel', 'staBwList', { asksFirst: true, obstacle: noWallPoint }],
    ['staLoadBalance', 'scale-balance', 'staLoadBalance', { asksFirst: true, obstacle: noController }],
    ['roamingTuning', 'transit-connection-variant', 'roamingTuning', { needs: 'cloud', changes: 'inCloud' }],
    ['loopState', 'sync-alert', 'loopCheck', { elsewhere: loopsInCloud }],
    ['dhcp_snooping', 'shield-key', 'dhcpSnooping', { asksFirst: true, obstacle: noSnoopingSwitch }],
    ['vpnConfig', 'vpn', 'vpnConfig', { obstacle: noRemoteRouter }],
    ['iptv', 'television', 'localMode', { only: 'onSite' }],
    ['changeDemo', 'cloud', 'localMode', { only: 'onSite' }],
  ],
  topology: [
    ['topo', 'sitemap', 'realTopo', { needs: 'cloud' }],
    ['toggleIpc', 'cctv', 'showCamera', { only: 'cloud', needs: 'cloud' }],
    ['toggleSmartScene', 'swap-horizontal', 'smartScene', { name: 'toggleSmartSceneNormal' }],
  ],
} as const satisfies Record<ToolModule, readonly Row[]>;

export type ToolKey = (typeof rows)[ToolModule][number][0];

/**
 * Returns the tools of all editions, in the order in which they stand in their cards, with names in the language of the
 * user.
 */
export const getToolMenu = (): ToolMenuEntry[] =>
  (Object.keys(rows) as ToolModule[]).flatMap((module) =>
    (rows[module] as readonly Row[]).map(([key, icon_name, requiredSkill, extras = {}]) => {
      const { name = key, region = everywhere, badge, ...conditions } = extras;
      return {
        key: key as ToolKey,
        icon_name,
        requiredSkill,
        module,
        ...conditions,
        name: I18n.t(`toolkit.${name}`),
        newBadge: badge && I18n.t(`toolkit.${badge}`),
        appRegion: region,
      };
    }),
  );

/** Television needs one family of gateways and one model of access points. */
const carriesTelevision = ({ layers = [] }: NetworkRecord) => {
  const members = layers.flatMap((layer) => layer.members);
  return (
    members.some(({ productType }) => isOf(productType, 'vanloGateway')) &&
    members.some(({ deviceType }) => deviceType.includes(IPTV_AP_MODEL))
  );
};

/**
 * Returns the tools of the running edition, without those that this network can't use. `isEarlier`: for the page
 * without scenes, which leads to the newer one.
 */
export const toolsOfEdition = (network: NetworkRecord, isEarlier = false): ToolMenuEntry[] => {
  const region = Constant.isIntlVersion() ? 'International' : 'China';
  const isHidden: Record<string, boolean> = {
    changeDemo: !settings.demoCwmpUrl,
    iptv: !carriesTelevision(network),
  };
  return getToolMenu()
    .filter(({ key, appRegion }) => appRegion.includes(region) && !isHidden[key])
    .map((tool) =>
      isEarlier && tool.key === 'toggleSmartScene' ? { ...tool, name: I18n.t('toolkit.toggleSmartScene') } : tool,
    );
};
