import type { IconName } from '#/components/icon/Iconfont';
import type { PortState } from '#/components/picture/drawing';
import { I18n } from '#/core/text/I18n';
import type { PortMark, ShownPort } from '#/model/switch/panelRows';
import { deviceLinkType } from '#/model/switch/portLinkType';
import { isMediumInUse } from '#/model/switch/portState';

const states: Record<string, PortState> = {
  '10M100M': 'slow',
  '1G10G20G': 'fast',
  duankai: 'free',
  yichang: 'fault',
  guanbiwk: 'off',
};

/** Returns how a panel draws the port. */
export const portStateOf = ({ iconName }: ShownPort): PortState => states[iconName.replace('g_', '')] ?? 'free';

export type PortSign = { mark: IconName; text: string };

/** What a port also does, the most important first. */
export const portSigns: Record<PortMark, PortSign> = {
  arrowtop: { mark: 'shanglian', text: 'switch.top' },
  prohibit: { mark: 'huanlu1', text: 'switch.block' },
  normal: { mark: 'gongdian', text: 'switch.poePower' },
  abnormal: { mark: 'bugongdian', text: 'switch.powerErr' },
};

const order = Object.keys(portSigns) as PortMark[];

/** Returns what a port also does. Of a port with two media, only the one in use shows what the port does. */
export const portMarksOf = (port: ShownPort): PortSign[] =>
  isMediumInUse(port) ? order.filter((name) => port.portStatus.includes(name)).map((name) => portSigns[name]) : [];

/** Icons for devices whose usual ones can't be told apart at the small size on a port. */
const smallSigns: { [icon: string]: IconName } = {
  cameraNew: 'video',
  pc_new: 'monitor',
  switch_new: 'sitemap',
  weizhi1: 'help-circle',
};

/** Returns the sign of the connected device, or undefined if that is unknown or the port is an uplink. */
export const linkedSignOf = ({ uplink, needToCheck, status, deviceType }: ShownPort): PortSign | undefined => {
  const kind = needToCheck && status !== 'Down' ? 'needToCheck' : deviceType;
  if (uplink || !kind || kind === 'weizhi') return undefined;
  const { deviceIconName, deviceName: text } = deviceLinkType(kind);
  return { mark: smallSigns[deviceIconName] ?? deviceIconName, text };
};

const stateTexts: [PortState, text: string][] = [
  ['fast', 'devDetail.fast'],
  ['slow', 'devDetail.slower'],
  ['free', 'devDetail.noLink'],
  ['fault', 'devDetail.needsAttention'],
  ['off', 'switch.portOff'],
];

/** Returns the legend, only for what these ports show. */
export const legendOf = (ports: { state: PortState; marks: PortSign[] }[]) => [
  ...stateTexts
    .filter(([legendState]) => ports.some(({ state }) => state === legendState))
    .map(([state, key]) => ({ state, text: I18n.t(key) })),
  ...Object.values(portSigns)
    .filter((sign) => ports.some(({ marks }) => marks.includes(sign)))
    .map(({ mark, text }) => ({ mark, text: I18n.t(text) })),
];
