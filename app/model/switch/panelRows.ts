import { Colors } from '#/core/constants/Colors';
import { I18n, numberText, withUnit } from '#/core/text/I18n';
import { hasPower, isLinked, isSwitchedOn } from '#/model/switch/portState';
import { isPort, type PanelSocket, type SwitchPort, type SwitchSlot } from '#/services/switch/SwitchPort';
import { portSpeedOptions, type SpeedChoice } from './portRules';

type LinkState = '10M100M' | '1G10G20G' | 'duankai' | 'yichang' | 'guanbiwk';

/** How a port is drawn: linked slowly or fast, free, in trouble, switched off. With "g_" it takes fibre. */
export type PortIconState = LinkState | `g_${LinkState}`;

/** The colour of ports without a link. */
export const bgClassDk = '#B5BECC';
/** The colour of ports that need attention. */
export const bgClassGb: string = Colors.danger5;

const linkColors: Record<string, string> = { '10M100M': '#F5A623', '1G10G20G': '#58C024', duankai: bgClassDk };
const alerting = ['yichang', 'guanbiwk', 'hlicon'];

export const _iconBgColor = (state: string): { iconBgColor: string } => {
  const link = state.replace(/^g_/, '');
  return { iconBgColor: linkColors[link] ?? (alerting.includes(link) ? bgClassGb : bgClassDk) };
};

/** Signs on a port: the uplink, blocked because of a loop, supplying power, failing to supply it. */
export type PortMark = 'arrowtop' | 'prohibit' | 'normal' | 'abnormal';

/** A port with all that a panel or list shows of it. */
export type ShownPort = SwitchPort & {
  iconName: PortIconState;
  bgClass: string;
  showName: string;
  portStatus: PortMark[];
  /** "Copper" or "Fibre", in words. */
  portTypeName: string;
  /** The port's state, in words. */
  LinkName: string;
  /** `LinkName` if the state needs attention, else ''. */
  errorMsg: string;
  speetData: SpeedChoice[];
  isCheck: boolean;
};

const isFibre = ({ portType, portName = '', media_type_real }: SwitchPort) => {
  if (media_type_real) return media_type_real === 2;
  return portType ? portType !== 'port' : portName.endsWith('F');
};

/** "1000M" and "10G" in Mbps. */
const megabits = (speed = '') => Number.parseFloat(speed) * (speed.endsWith('G') ? 1000 : 1) || 0;

const linkOf = (port: SwitchPort): { state: LinkState; text: string; isAlarm?: boolean } => {
  // The board is offline, so the last state of its ports is out of date.
  if (port.slotStatus && port.slotStatus !== 'ON') return { state: 'duankai', text: 'switch.slotOffline' };
  if (!isSwitchedOn(port)) return { state: 'guanbiwk', text: 'switch.portOff' };
  if (port.loopState) return { state: 'yichang', text: 'switch.portLoops', isAlarm: true };
  if (port.abnormalStatus === 'Abnormal') return { state: 'yichang', text: 'switch.portAlarm', isAlarm: true };
  if (!isLinked(port)) return { state: 'duankai', text: 'switch.portFree' };
  return { state: megabits(port.speed) >= 1000 ? '1G10G20G' : '10M100M', text: 'switch.portLinked' };
};

const marksOf = ({ uplink, isUplink, loopState, poeStatus }: SwitchPort): PortMark[] => {
  const marks: PortMark[] = [];
  if (uplink || isUplink === 'true') marks.push('arrowtop');
  if (loopState) marks.push('prohibit');
  if (poeStatus === 'On') marks.push('normal');
  if (poeStatus === 'Erroneous') marks.push('abnormal');
  return marks;
};

type PanelOptions = {
  device?: { productClass?: string; deviceType?: unknown };
  fromNimbo?: boolean;
  isLoq?: boolean;
  slotStatus?: string;
  /** The port to mark as chosen. */
  alias?: string;
};

/** Returns a port of a switch with what the picture of its panel shows: icon, signs, and state in words. */
const shownPortOf = (givenPort: SwitchPort, { device = {}, ...options }: PanelOptions): ShownPort => {
  // For some seconds after the user has switched off its power, the port is still known to supply what it did before.
  const isPowerCut = givenPort.poeStatus === 'On' && givenPort.poeAdminStatus === 'Off';
  const port: SwitchPort = {
    ...givenPort,
    slotStatus: givenPort.slotStatus ?? options.slotStatus,
    ...(isPowerCut && ({ poeStatus: 'Off', powerUsed: 0 } satisfies Partial<SwitchPort>)),
  };
  const fibre = isFibre(port);
  const { state, text, isAlarm } = linkOf(port);
  const iconName: PortIconState = fibre ? `g_${state}` : state;
  const LinkName = I18n.t(text);
  return {
    ...port,
    uplink: port.uplink ?? port.isUplink === 'true',
    iconName,
    bgClass: _iconBgColor(iconName).iconBgColor,
    showName: port.showName || `${port.order}`,
    portStatus: marksOf(port),
    portTypeName: I18n.t(fibre ? 'switch.fibrePort' : 'switch.copperPort'),
    LinkName,
    errorMsg: isAlarm ? LinkName : '',
    speetData: portSpeedOptions(port, fibre, fibre && !!options.isLoq, device, !!options.fromNimbo),
    isCheck: !!options.alias && port.alias === options.alias,
  };
};

export type ShownSocket = ShownPort | Record<string, never>;

/** The ports of a panel without its gaps. */
export const flatten = <Port extends SwitchPort>(rows: (Port | Record<string, never>)[][]): Port[] =>
  rows.flat().filter((socket): socket is Port => isPort(socket as PanelSocket));

/** The ports of all boards, in the panel's order: the same records, no copies. */
export const portObjChangeToArray = (slots: SwitchSlot[]): SwitchPort[] => slots.flatMap(({ data }) => flatten(data));

/** A board's rows as they are shown, gaps kept. */
export const formateSwitchPortInfo = (rows: PanelSocket[][], options: PanelOptions = {}) => {
  const portArr: ShownSocket[][] = rows.map((row) =>
    row.map((socket) => (isPort(socket) ? shownPortOf(socket, options) : ({} as Record<string, never>))),
  );
  const ports = flatten(portArr);
  return {
    portArr,
    portId: ports.find(({ isCheck }) => isCheck)?.port,
    portLen: ports.length,
    isSupportPoe: ports.some(hasPower),
    isSupportMediaFlag: ports.some(({ media_flag }) => media_flag === 1),
  };
};

/** Returns only the rows, without options. */
export const formateSwitchPortInfoPre = (rows: PanelSocket[][]): ShownSocket[][] => formateSwitchPortInfo(rows).portArr;

/** Returns "Gi" or "Te", with an "F" for fibre. Ports of one type can be set together. */
export const getPortType = (portName = ''): string => portName.slice(0, 2) + (portName.endsWith('F') ? 'F' : '');

const watts = (power: number | string | undefined) => Math.round((Number(power) || 0) * 10) / 10;

/** Watts, to a tenth. */
export const setPowerDw = (power: number | string | undefined): string => numberText(watts(power));

/** "4.8 W" */
export const powerText = (power: number | string | undefined): string => withUnit(watts(power), 'W');
