import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, type CloudRequest, cloudCall, failText } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { isPort, type PanelSocket, type SwitchPort, type SwitchSlot } from '#/services/switch/SwitchPort';
import { SWITCH_TIMEOUT_MS, switchRead } from './calls';
import { type Alarm, getAlarm } from './care';

const { nimboPath } = Urls;

type SlotInfo = { devId: string | number; slotId: string | number; onlineModule?: string };

/** The boards of a switch, at least one. */
export const slotInfo = switchRead(
  'utils.getDevSlotInfoFail',
  (sn: string): CloudRequest<{ data: SlotInfo[] }> => ({ method: 'GET', route: nimboPath.slotInfo(sn) }),
  ({ data }) => data,
);

/** A chassis' board with its front panel: names of ports, null in the gaps. */
type Board = {
  slotId: string | number;
  softwareStatus: string;
  productClass?: string;
  hardwareVersion?: string;
  softwareVersion?: string;
  lineCardSn?: string;
  ports?: (string | null)[][];
};

const readBoards = cloudCall(
  (sn: string): CloudRequest<{ slotNum: number; switchSlot: Board[]; lineCard: unknown }> => ({
    method: 'GET',
    route: nimboPath.switchSlotPanel(sn),
    data: {},
    timeout: SWITCH_TIMEOUT_MS,
    failure: { code: -1, msg: I18n.t('utils.switchPanelFail') },
  }),
);

const readPorts = cloudCall(
  (sn: string): CloudRequest<{ portList: SwitchPort[] }> => ({
    method: 'GET',
    route: nimboPath.switchPortInfos(sn, 1, 1000),
    data: {},
    timeout: SWITCH_TIMEOUT_MS,
    failure: { code: -1, msg: I18n.t('utils.switchPortsFail') },
  }),
);

/** Reads from the cloud the ports on the front of a switch, or of one of its boards, row by row. */
const readPanel = cloudCall(
  (
    sn: string,
    model: string,
    devId?: string | number,
    slotId?: string | number,
  ): CloudRequest<{ ports: PanelSocket[][] }> => ({
    via: 'direct',
    method: 'GET',
    route: nimboPath.portsList(sn, model, devId, slotId),
    wait: 20000,
    // There are none until the cloud has collected them.
    mayLack: ['ports'],
    failure: failText('utils.getPanelInfoFail'),
  }),
);

/** Such as "Te25F": kind, number and, for fibre, a letter. */
const PORT_NAME = /^(Gi|Fa|Te|MT|Tw)(\d+)[A-Z]?$/;

/** Adds the medium in the numbers that switches use on site. */
const withMedium = (port: SwitchPort): SwitchPort => {
  if (!port.mediumType) return port;
  const medium = port.mediumType === 'Fiber' ? 2 : 1;
  return { media_type: medium, media_type_real: medium, media_flag: Number(port.supportMedium === 'true'), ...port };
};

/** The open alarms of a switch. None if they can't be read: the panel is shown without them. */
const readAlarms = async (network: CloudNetwork, sn: string) => {
  const reply = await callInTenant(network, () => getAlarm({ sn }));
  return (reply.success && reply.data) || [];
};

/** Returns a port with the same fields as on site, marked if an alarm names it. */
const toPort = (port: SwitchPort, alarms: Alarm[]): SwitchPort => ({
  ...withMedium(port),
  // The cloud may send it as text.
  loopState: `${port.loopState}` === 'true',
  ...(alarms.some(({ identityKey }) => identityKey === port.name) && { abnormalStatus: 'Abnormal' }),
});

/** Returns a board of a large switch with its ports, as screens show it. `allPorts`: those of the whole switch. */
const toSlot = (board: Board, allPorts: SwitchPort[], alarms: Alarm[]): SwitchSlot => {
  const { slotId: slot, softwareStatus, lineCardSn, productClass, hardwareVersion, softwareVersion } = board;
  const toSocket = (name: string | null, portLine: number): PanelSocket => {
    const [, kind, number] = PORT_NAME.exec(name ?? '') ?? [];
    const port = allPorts.find(
      ({ order, slotOrder }) => order === Number(number) && String(slotOrder) === String(slot),
    );
    if (!port || !kind || !number) return {};
    return { ...toPort(port, alarms), portName: `${kind}${slot}/${number}`, slot, showName: number, portLine };
  };
  return {
    slot,
    status: softwareStatus,
    productClass,
    hardwareVersion,
    softwareVersion,
    serialNumber: lineCardSn,
    data: (board.ports ?? []).map((row, portLine) => row.map((name) => toSocket(name, portLine))),
  };
};

type PanelResult = {
  code?: number;
  msg: string;
  success: boolean;
  data?: SwitchSlot[];
  /** The switch's open alarms. */
  diagnosisInfo?: Alarm[];
};

/** Reads from the cloud the ports of a switch that consists of a single board, with their alarms. */
const readSingleBoard = async (
  network: CloudNetwork,
  ...[sn, ...panelIds]: Parameters<typeof readPanel>
): Promise<PanelResult> => {
  const [panel, alarms] = await Promise.all([
    callInTenant(network, () => readPanel(sn, ...panelIds)),
    readAlarms(network, sn),
  ]);
  const { success, code, msg } = panel;
  if (!success || !panel.ports) return { success: false, code, msg };
  const data = panel.ports.map((row, portLine) =>
    row.map((socket) => {
      if (!isPort(socket) || !socket.name) return {};
      return { ...toPort(socket, alarms), portLine };
    }),
  );
  return { code, msg: '', success, data: [{ slot: '1', status: 'ON', data }], diagnosisInfo: alarms };
};

/**
 * Reads from the cloud the ports on the front of a switch, board by board, as the cloud last collected them. `devId`
 * and `slotId` come from `slotInfo`, and are for switches with a single board.
 */
export const portsList = async (
  network: CloudNetwork,
  sn: string,
  model: string,
  devId?: string | number,
  slotId?: string | number,
): Promise<PanelResult> => {
  const boards = await callInTenant(network, () => readBoards(sn));
  if (!boards.success && !Constant.isIntlVersion()) return { success: false, code: boards.code, msg: boards.msg };
  // In the international edition, a switch whose boards can't be read counts as one with a single board.
  const isChassis = boards.success && !boards.lineCard && (boards.slotNum ?? 0) > 1;
  if (!isChassis) return readSingleBoard(network, sn, model, devId, slotId);

  const [reply, alarms] = await Promise.all([callInTenant(network, () => readPorts(sn)), readAlarms(network, sn)]);
  const { success, code, msg } = reply;
  if (!success || !reply.portList) return { success: false, code, msg };
  const { portList } = reply;
  const data = (boards.switchSlot ?? []).map((board) => toSlot(board, portList, alarms));
  return { code, msg: '', success, data, diagnosisInfo: alarms };
};
