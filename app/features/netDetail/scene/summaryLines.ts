import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type {
  FlowCfg,
  SceneApplicationItem,
  SceneBusinessItem,
  SceneWorkConfig,
} from '#/model/scene/config/SceneWorkConfig';

export const inUse = <T extends { enable: boolean; isOpen: boolean }>(items: T[]): T[] =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

const say = (name: string, params?: object) => I18n.t(`NetInfoDetail.${name}`, params);

const speed = ({ enable, isLimit, mode, downRate, downRateG: GDownRate }: FlowCfg) => {
  if (!enable || !isLimit) return [];
  return [mode === 'per_ip' && Number(GDownRate) ? say('haveSecurity', { GDownRate }) : say('haveLimit', { downRate })];
};

/** Describes a Wi-Fi or a wired network. */
export const businessLines = ({ ipRange, vlan, flowCfg, tmngt }: SceneBusinessItem): string[] => [
  ...(ipRange.ipaddr ? [`${ipRange.ipaddr}/${cacuNetMaskNum(ipRange.netMask)}`] : []),
  `VLAN ${vlan}`,
  ...speed(flowCfg),
  ...(tmngt?.tmmode === 'def' ? [I18n.t('pageSsidTime.partWeek')] : []),
];

/** Says where an application works, or for how many devices. */
export const applicationLines = (item: SceneApplicationItem, config: SceneWorkConfig): string[] => {
  const wireless = inUse(config.wirelessList);
  switch (item.key) {
    case 'SsidTimeMng':
      return [say('hasTmngt', { tmngtCount: wireless.filter(({ tmngt }) => tmngt?.tmmode === 'def').length })];
    case 'flowCtrl': {
      const limited = [...wireless, ...inUse(config.lineNetList)].filter(({ flowCfg }) => flowCfg.isLimit);
      return [say('hasFlowCount', { flowCount: limited.length })];
    }
    case 'LoopSwitch':
      return [say('hasSwCount', { swCount: item.onlineLoqList.filter(({ isOpenLoop }) => isOpenLoop).length })];
    case 'DhcpSnooping':
      return [say('hasSwCount', { swCount: item.enabledSwList.filter(({ isEnableDhcp }) => isEnableDhcp).length })];
    case 'iptv': {
      // The gateway's LAN ports count from 0, as on its panel.
      const lanPort = item.devSelected[0]?.vuPorts?.indexOf(1) ?? -1;
      const apCount = item.kivSelected.length;
      return [
        ...(lanPort >= 0 ? [say('hasGwIptv', { lanPort }), say('hasGwIptvAp', { apCount })] : []),
        ...(apCount ? [] : [say('hasSwCount', { swCount: item.devSelected.length })]),
      ];
    }
  }
};
