import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type {
  FlowCfg,
  SceneApplicationItem,
  SceneBusinessItem,
  SceneWorkConfig,
} from '#/model/scene/config/SceneWorkConfig';

/** Returns the items that are switched on. */
export const itemsInUse = <T extends { enable: boolean; isOpen: boolean }>(items: T[]): T[] =>
  items.filter(({ enable, isOpen }) => enable && isOpen);

const textOf = (name: string, params?: object) => I18n.t(`NetInfoDetail.${name}`, params);

const limitLines = ({ enable, isLimit, mode, downRate, downRateG: GDownRate }: FlowCfg) => {
  if (!enable || !isLimit) return [];
  const isGuaranteed = mode === 'per_ip' && Number(GDownRate);
  return [isGuaranteed ? textOf('haveSecurity', { GDownRate }) : textOf('haveLimit', { downRate })];
};

/** Describes a Wi-Fi or a wired network. */
export const businessLines = ({ ipRange, vlan, flowCfg, tmngt }: SceneBusinessItem): string[] => [
  ...(ipRange.ipaddr ? [`${ipRange.ipaddr}/${cacuNetMaskNum(ipRange.netMask)}`] : []),
  `VLAN ${vlan}`,
  ...limitLines(flowCfg),
  ...(tmngt?.tmmode === 'def' ? [I18n.t('pageSsidTime.partWeek')] : []),
];

/**
 * Returns lines of text that say on how many Wi-Fis, wired networks or switches an application works. `SsidTimeMng`
 * turns Wi-Fis off at times: it counts those with hours of their own (`tmngt`). Television (`iptv`) is either at a port
 * of the gateway and at access points, or at switches.
 */
export const applicationLines = (item: SceneApplicationItem, config: SceneWorkConfig): string[] => {
  const wifis = itemsInUse(config.wirelessList);
  switch (item.key) {
    case 'SsidTimeMng':
      return [textOf('hasTmngt', { tmngtCount: wifis.filter(({ tmngt }) => tmngt?.tmmode === 'def').length })];
    case 'flowCtrl': {
      const limitedItems = [...wifis, ...itemsInUse(config.lineNetList)].filter(({ flowCfg }) => flowCfg.isLimit);
      return [textOf('hasFlowCount', { flowCount: limitedItems.length })];
    }
    case 'LoopSwitch':
      return [textOf('hasSwCount', { swCount: item.onlineLoqList.filter(({ isOpenLoop }) => isOpenLoop).length })];
    case 'DhcpSnooping':
      return [textOf('hasSwCount', { swCount: item.enabledSwList.filter(({ isEnableDhcp }) => isEnableDhcp).length })];
    case 'iptv': {
      // The port that is marked with 1. LAN ports count from 0, as on the gateway's panel.
      const lanPort = item.devSelected[0]?.vuPorts?.indexOf(1) ?? -1;
      const apCount = item.kivSelected.length;
      return [
        ...(lanPort >= 0 ? [textOf('hasGwIptv', { lanPort }), textOf('hasGwIptvAp', { apCount })] : []),
        ...(apCount ? [] : [textOf('hasSwCount', { swCount: item.devSelected.length })]),
      ];
    }
  }
};
