import type { IconName } from '#/components/icon/Iconfont';
import { Constant } from '#/core/constants/Constant';
import { isOf } from '#/core/productTypes';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { IPTV_AP_MODEL } from '#/model/catalog/models';
import type { SkillName } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The card in which a tool stands. */
type ToolModule = 'operation' | 'project' | 'advanced' | 'topology';

export type ToolMenuEntry = {
  key: string;
  name: string;
  icon_name: IconName;
  /** What the network has to offer for the tool to open. */
  requiredSkill: SkillName;
  module: ToolModule;
  newBadge?: string;
  /** The editions that show it. */
  appRegion: string;
  /** The one way of managing a network in which the tool works, where it is not both. */
  only?: 'onSite' | 'cloud';
  /** Asks the cloud before it opens, on site too. */
  asksCloud?: boolean;
};

const everywhere = 'China,International';
type Extras = { name?: string; region?: string; only?: ToolMenuEntry['only']; badge?: string; asksCloud?: boolean };
type Row = [key: string, icon: IconName, skill: SkillName, extras?: Extras];

const rows: Record<ToolModule, Row[]> = {
  operation: [
    ['diagnoise', 'stethoscope', 'diagnoise', { name: 'networkDiagnoise' }],
    ['smartCheck', 'shield-check', 'smartCheck'],
    ['channelOptimize', 'tune-vertical', 'channelOptimize'],
    ['zar', 'auto-fix', 'channelOptimize', { region: 'China' }],
    ['upgrade', 'update', 'upgrade', { name: 'networkUpgrade', asksCloud: true }],
    ['addDevice', 'qrcode-plus', 'addDevice', { only: 'cloud' }],
    ['networkRestart', 'restart', 'reboot'],
    ['networkTimeRestart', 'timer-refresh', 'timedReboot'],
    ['openKestro', 'remote-desktop', 'remoteKestro'],
    ['netMonitoring', 'chart-line', 'monitoring'],
    ['deliveryReport', 'file-document', 'deliveryReport'],
    ['shareNet', 'share-variant', 'shareNet'],
    ['sendNet', 'send', 'shareNet'],
    ['cloudPrint', 'printer', 'cloudPrint', { region: 'China' }],
    ['speedTest', 'speedometer', 'speedTest', { only: 'onSite' }],
    ['netTest', 'clipboard-check', 'netTest', { name: 'networkTest', only: 'onSite' }],
    ['netRoaming', 'walk', 'netRoaming', { only: 'onSite' }],
    ['highDensityEnvTesting', 'account-group', 'netRoaming', { only: 'onSite' }],
  ],
  project: [
    ['projectName', 'pencil', 'setNetworkName'],
    ['wifiManage', 'wifi-cog', 'configWifi'],
    ['devManagePsw', 'key', 'configKestroPassword'],
    ['alarmOnOff', 'bell-alert', 'alarmOnOff', { badge: 'isNew' }],
    ['wanSet', 'earth', 'wanControl'],
    ['lanSet', 'lan', 'lanControl'],
    ['countryCode', 'flag', 'countryCode', { region: 'International' }],
    ['networkReset', 'delete-restore', 'reset', { only: 'onSite' }],
  ],
  advanced: [
    ['flowCtrl', 'gauge', 'flowControl'],
    ['fiveGfirst', 'wifi-arrow-up', 'fiveGfirst', { badge: 'isBeta', asksCloud: true }],
    ['appBlock', 'apps', 'blockApp'],
    ['accessControl', 'account-lock', 'internetAccess'],
    ['staBwList', 'account-cancel', 'staBwList'],
    ['staLoadBalance', 'scale-balance', 'staLoadBalance'],
    ['roamingTuning', 'transit-connection-variant', 'roamingTuning', { asksCloud: true }],
    ['loopState', 'sync-alert', 'loopCheck'],
    ['dhcp_snooping', 'shield-key', 'dhcpSnooping'],
    ['vpnConfig', 'vpn', 'vpnConfig'],
    ['iptv', 'television', 'localMode', { only: 'onSite' }],
    ['changeDemo', 'cloud', 'localMode', { only: 'onSite' }],
  ],
  topology: [
    ['topo', 'sitemap', 'realTopo'],
    ['toggleIpc', 'cctv', 'showCamera', { only: 'cloud' }],
    ['toggleSmartScene', 'swap-horizontal', 'smartScene', { name: 'toggleSmartSceneNormal' }],
  ],
};

/** Every edition's tools, in the order in which they stand in their cards. */
export const getToolMenu = (): ToolMenuEntry[] =>
  (Object.keys(rows) as ToolModule[]).flatMap((module) =>
    rows[module].map(([key, icon_name, requiredSkill, extras = {}]) => {
      const { name = key, region = everywhere, badge, ...where } = extras;
      return {
        ...{ key, icon_name, requiredSkill, module, ...where },
        name: I18n.t(`toolkit.${name}`),
        newBadge: badge && I18n.t(`toolkit.${badge}`),
        appRegion: region,
      };
    }),
  );

/** A line for television leads from one family of gateways to one model of access points. */
const carriesTelevision = ({ layers = [] }: NetworkRecord) => {
  const members = layers.flatMap((layer) => layer.members);
  return (
    members.some(({ productType }) => isOf(productType, 'vanloGateway')) &&
    members.some(({ deviceType }) => deviceType.includes(IPTV_AP_MODEL))
  );
};

/**
 * The tools of the running edition, without those that few networks have a use for. `isEarlier`: for the page without
 * scenes, which leads to the newer one.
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
