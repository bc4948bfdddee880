import { I18n } from '#/core/text/I18n';

// Not used today.

/** Something the user added to the scene himself. */
type OwnItem = {
  key: string;
  workName: string;
  workType: string;
  vlan?: number | string;
  canGotoExtNet?: boolean;
  canGotoOtherLan?: boolean;
};

type FlowRule = { comment: string; enable: string; downRate?: number | string; downRateG?: number | string };

/** The configuration of the first scenes. What it holds as numbers may be text. */
export type LegacySceneConfig = {
  /** `comment`: the item to which the rule belongs. */
  udpFlowCfg?: FlowRule[];
  lanCfg?: { vlanid: number | string; ipstart?: string; limit: number | string; netmask?: string }[];
  vlanCfg?: Partial<
    Record<'officeVlan' | 'hotelVlan' | 'officeWireVlan' | 'iptvVlan' | 'monitorVlan', number | string>
  >;
  /** `port`: one value for each port, "-1" where the VLAN is. */
  portVlan?: { list?: { vlanid: number | string; port: (number | string)[] }[] };
  apLanCfg?: { vlanId: number | string; snList?: string[] }[];
  moduleStatus?: { isOpenMonitor?: boolean };
  userDefineItems?: OwnItem[];
};

/** The items of each scene, in the order in which they are shown. */
export const sceneMenuList = {
  office: ['office', 'guest', 'vip', 'impDev', 'monitorVlan', 'customize'],
  hotel: ['hotel', 'room', 'iptvVlan', 'monitorVlan', 'customize'],
  customize: ['wireless', 'customize'],
};

type SceneItem = { sceneName: string; sceneNameTips: string; isOpenScene: boolean };

const say = (name: string, params?: object) => I18n.t(`scene.${name}`, params);

/**
 * Returns the name and description of one of the networks that the application itself offers for an office or a hotel,
 * such as "guest", and whether it is on. `openKeys`: those that are on. `vlans`: the VLANs of television and cameras,
 * which are on if they have one. `hasUserItems`: the user has added networks of his own; "wireless" and "customize"
 * then have no name.
 */
const builtInItemOf = (
  key: string,
  openKeys: string[],
  vlans: Record<string, unknown>,
  hasUserItems: boolean,
): SceneItem => {
  const isOpenScene = openKeys.includes(key);
  switch (key) {
    case 'hotel':
    case 'office':
      return { sceneName: say(key), sceneNameTips: say('sceneTip'), isOpenScene: true };
    case 'room':
    case 'guest':
    case 'impDev':
      return { sceneName: say(key), sceneNameTips: say(`${key}Tip`), isOpenScene };
    case 'vip':
      return { sceneName: 'VIP', sceneNameTips: say('vipTip'), isOpenScene };
    case 'iptvVlan':
      return { sceneName: say('iptv'), sceneNameTips: say('iptvTip'), isOpenScene: !!vlans[key] };
    case 'monitorVlan':
      return { sceneName: say(key), sceneNameTips: say('monitorVlanTip'), isOpenScene: !!vlans[key] };
    case 'wireless':
      return { sceneName: hasUserItems ? '' : say(key), sceneNameTips: '', isOpenScene: true };
    case 'customize':
      return {
        sceneName: hasUserItems ? '' : say(key),
        sceneNameTips: hasUserItems ? '' : say('customizeTip'),
        isOpenScene: hasUserItems,
      };
    default:
      return { sceneName: '', sceneNameTips: '', isOpenScene };
  }
};

/**
 * Returns the name and description of an item in the earlier settings for the network's kind of place, and whether it
 * is on. `key`: an item that the application has by itself, such as "guest", or one that the user has added. Those that
 * he has added are always on.
 */
export const initSceneListName = (
  key: string,
  _scene: unknown,
  openKeys: string[],
  vlans: Record<string, unknown>,
  { userDefineItems = [] }: LegacySceneConfig,
): SceneItem => {
  const userItem = userDefineItems.findLast((item) => item.key === key);
  if (!userItem) return builtInItemOf(key, openKeys, vlans, userDefineItems.length > 0);
  const isKnown = ['wireless', 'lineNet', 'iptv', 'monitor'].includes(userItem.workType);
  return {
    sceneName: userItem.workName,
    sceneNameTips: say(isKnown ? userItem.workType : 'customizeBusiness'),
    isOpenScene: true,
  };
};

const isSame = (value: unknown, other: unknown) => value != null && other != null && `${value}` === `${other}`;

/**
 * Returns in lines of text what one item in the earlier settings for the network's kind of place does: its speed
 * limits, its ports, and what its users can't reach.
 */
export const getSceneFeature = (key: string, config: LegacySceneConfig): string[] => {
  const { udpFlowCfg, lanCfg, vlanCfg = {}, portVlan, apLanCfg = [], moduleStatus, userDefineItems = [] } = config;
  if (!udpFlowCfg || !lanCfg) return [];

  const rules = (comment: string) => udpFlowCfg.filter((rule) => rule.comment === comment && rule.enable === 'on');
  const limits = (comment: string) =>
    rules(comment).map(({ downRate }) => say('flowCtrl', { downRate: Number(downRate) / 1000 }));
  const guarantees = (comment: string) =>
    rules(comment).map(({ downRateG }) => say('flowGuarantee', { downRateG: Number(downRateG) / 1000 }));
  /** Says at which ports of the gateway (marked with -1) and at how many access points a VLAN for television is. */
  const television = (vlan: unknown) => [
    ...(portVlan?.list ?? [])
      .filter(({ vlanid }) => isSame(vlanid, vlan))
      .map(({ port }) =>
        say('portTip', {
          ports: port.flatMap((value, index) => (`${value}` === '-1' ? [`LAN${index}`] : [])).join(' '),
        }),
      ),
    ...apLanCfg
      .filter(({ vlanId }) => isSame(vlanId, vlan))
      .map(({ snList }) => say('aplanTip', { aplanCount: Array.isArray(snList) ? snList.length : 0 })),
  ];

  const lines: string[] = [];
  if (['hotel', 'room', 'office', 'guest'].includes(key)) lines.push(...limits(key));
  if (key === 'vip') lines.push(...guarantees(key));
  if (key === 'impDev') {
    // Their fixed addresses follow the first `limit` of the office's 250, which its other devices get.
    const pools = lanCfg.filter(({ vlanid }) => isSame(vlanid, vlanCfg.officeVlan));
    lines.push(
      ...pools.map(({ limit }) => say('lanlimit', { lanlimit: 250 - Number(limit) })),
      ...guarantees('important'),
    );
  }
  if (key === 'iptvVlan') lines.push(...television(vlanCfg.iptvVlan));
  if (key === 'monitorVlan' && moduleStatus?.isOpenMonitor) lines.push(say('isolated'));

  for (const userItem of userDefineItems.filter((item) => item.key === key)) {
    if (userItem.workType === 'iptv') lines.push(...television(userItem.vlan));
    if (userItem.workType === 'monitor') lines.push(say('isolated'));
    lines.push(...limits(userItem.key));
    if (userItem.canGotoExtNet === false) lines.push(say('forbidAccessExtranet'));
    if (userItem.canGotoOtherLan === false) lines.push(say('forbidAccessOtherIntranet'));
  }
  return lines;
};
