import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import { getTimeStamp } from '#/core/helpers/time';
import { judgeNewVersion } from '#/core/helpers/version';
import { hasSessionEnded } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroGetNetworkId } from '#/services/device/enrolment';
import { type FlowControl, kestroGetWanFlowCtrl, kestroSetWanFlowCtrl } from '#/services/device/flowControl';
import { kestroGetWanMllbConfig, kestroSetWanMllbConfig, type LineBalancing } from '#/services/device/lineBalancing';
import { stamp } from '#/services/device/stamp';
import { kestroGetWanTagSkill, readPorts, type WanLanConfig, type WanLine, writePorts } from '#/services/device/wanLan';
import { kestroGetDefaultWanNumberCap, kestroGetWanNumberCap } from '#/services/device/wanLines';
import { bandsOf, weightsFor } from './lineEntries';
import { fromGateway, tagOf, toGateway } from './lineFields';
import {
  assumeWanLines,
  type EgressNetwork,
  type IntfConflictCheck,
  type StepResult,
  type WanConfig,
  type WanRequest,
  type WanResult,
  type WanRouteOption,
  type WanState,
} from './WanConfig';

type DeviceSession = { host: Host; sid: Sid };

/** Returns the address of the device at the exit, with a session there. `kestroSid`: the session at the main device. */
export const egressOf = (
  { routeDevice, mainDeviceUrl }: EgressNetwork,
  kestroSid: string,
  mainDevice: { serialNumber?: string },
): DeviceSession =>
  !routeDevice || routeDevice.serialNumber === mainDevice.serialNumber
    ? { host: mainDeviceUrl || Urls.kestro, sid: kestroSid }
    : { host: routeDevice.localIp, sid: routeDevice.kestroSid };

/** One choice for each number of lines. */
export const getWanRouteList = (maxLines: number, defaultMode = 1): WanRouteOption[] => {
  const minLines = defaultMode === 2 ? 2 : 1;
  const options: WanRouteOption[] = [];
  for (let count = minLines; count <= maxLines; count++) {
    const wan = Array.from({ length: count }, (_, index) => ({ name: `WAN${index}`, index }));
    options.push({ wan, expand: false });
  }
  return options;
};

/** Whether the device at the exit may have several lines. Others may not even know how traffic is shared. */
export const mayHaveSeveral = ({ routeDevice }: EgressNetwork) =>
  ['VUX', 'ZOQ'].includes(routeDevice?.productType ?? '') && judgeNewVersion(routeDevice?.softwareVersion, 20);

const asConfig = (line: WanLine, index: number): WanConfig => ({
  ...line,
  ...fromGateway(line),
  wanName: `WAN${index}`,
});

export const readGatewayLines = async (network: EgressNetwork, { host, sid }: DeviceSession): Promise<WanState> => {
  const canHaveSeveral = mayHaveSeveral(network);
  const maxLines = canHaveSeveral ? await kestroGetWanNumberCap(host, sid) : 1;
  const wanRouteList = getWanRouteList(maxLines, canHaveSeveral ? await kestroGetDefaultWanNumberCap(host, sid) : 1);
  const [firstOption] = wanRouteList;
  if (firstOption) firstOption.expand = true;
  const lines = (await readPorts(host, sid).catch(() => undefined))?.wan;
  const wanConfig = lines?.map(asConfig) ?? assumeWanLines(firstOption?.wan.length);
  return { wanRouteList, wanConfig, isRead: !!lines?.length };
};

export const readTagSkill = ({ host, sid }: DeviceSession) => kestroGetWanTagSkill(host, sid);

const done: StepResult = { code: 0, msg: '' };
const notSet = (): StepResult => ({ code: 1001, msg: Errorcode.pzxa_setNetworkTimeout.code });

/** Gives each line its share of the bandwidth control. */
export const setWanFlowCtrlLines = async (
  lineCount: number,
  timeStamp: number,
  kestroAddress: Host,
  kestroSid: Sid,
): Promise<StepResult> => {
  const { success, data } = await kestroGetWanFlowCtrl(kestroAddress, kestroSid);
  if (!success || !data) return notSet();
  const current = data.list ?? [];
  if (current.length === lineCount) return done;
  const list = bandsOf(lineCount, current);
  const document: FlowControl = { ...stamp(data, timeStamp), list };
  return (await kestroSetWanFlowCtrl(kestroAddress, kestroSid, document)).success ? done : notSet();
};

/** Makes the gateway share the traffic evenly among its Internet lines, or switches that off if there is only one. */
export const setWanLoadBalance = async (
  lineCount: number,
  kestroAddress: Host,
  kestroSid: Sid,
  currentBalance: LineBalancing = {},
): Promise<StepResult> => {
  const document: LineBalancing =
    lineCount > 1
      ? {
          mode: 'weight',
          enable: '1',
          policy: 'session',
          intf_cnt: lineCount,
          ...weightsFor(currentBalance, Array(lineCount).fill(1)),
        }
      : { ...currentBalance, configId: getTimeStamp(), enable: '0' };
  return (await kestroSetWanMllbConfig(kestroAddress, kestroSid, document)).success ? done : notSet();
};

const isBalanced = ({ enable, intf_cnt }: LineBalancing, lineCount: number) =>
  lineCount > 1 ? enable === '1' && Number(intf_cnt) === lineCount : enable !== '1';

/**
 * Whether traffic may still be shared, though an earlier attempt has left a single line. Returns true without an
 * answer.
 */
const mayBeShared = async ({ host, sid }: DeviceSession) => {
  try {
    const reply = await unlessRefused(() => ensureSuccess(kestroGetWanMllbConfig(host, sid)));
    return !!reply?.data && !isBalanced(reply.data, 1);
  } catch {
    return true;
  }
};

const setBalance = async (lineCount: number, { host, sid }: DeviceSession): Promise<StepResult> => {
  const { success, data } = await kestroGetWanMllbConfig(host, sid);
  if (!success || !data) return notSet();
  return isBalanced(data, lineCount) ? done : setWanLoadBalance(lineCount, host, sid, data);
};

/** Returns a line as it is written: what the user wants, over what the gateway has. */
const lineFrom = (wantedLine: WanConfig, currentLine: WanLine = {}, isSupportWanTag?: boolean): WanLine => {
  const { proto = 'dhcp' } = wantedLine;
  const { macaddr, tag, vlanid } = currentLine;
  // What the form doesn't offer stays as it is.
  const keptLine =
    currentLine.proto === proto
      ? currentLine
      : { ...(macaddr && ({ macaddr } satisfies WanLine)), ...(tag && ({ tag, vlanid } satisfies WanLine)) };
  const line = { ...keptLine, proto, ...toGateway({ ...wantedLine, proto }) };
  return isSupportWanTag ? { ...line, ...tagOf(wantedLine) } : line;
};

const isSame = (line: WanLine, currentLine: WanLine) =>
  Object.entries(line).every(([field, value]) => {
    const isUntagged = field === 'tag' && value === '-1';
    return `${currentLine[field as keyof WanLine] ?? ''}` === `${value ?? ''}` || (isUntagged && !currentLine.tag);
  });

/** A gateway whose lines have changed doesn't answer for a while. */
const ANSWER_POLL = { every: 1000, tries: 20 };

/** Waits until the gateway answers. That the session has expired is an answer, too. */
export const untilItAnswers = ({ host, sid }: DeviceSession) =>
  poll(
    () => kestroGetNetworkId(host, sid),
    ({ code, isSessionOver }) => code === 0 || !!isSessionOver,
    ANSWER_POLL,
  );

/**
 * Returns the lines in use, in place of those that the gateway has. A line that doesn't differ stays the same object.
 */
const linesAfter = (
  currentLines: WanLine[],
  { wanConfigMap, currentRoute: lineCount, isSupportWanTag }: WanRequest,
): WanLine[] =>
  Array.from({ length: lineCount }, (_, index) => {
    const currentLine = currentLines[index];
    const wantedLine = wanConfigMap[`WAN${index}`];
    if (currentLine && !wantedLine) return currentLine;
    const line = lineFrom(wantedLine ?? {}, currentLine, isSupportWanTag);
    return currentLine && isSame(line, currentLine) ? currentLine : line;
  });

/**
 * Sets up a gateway's Internet lines as the user has entered them. Writes only what differs. `checkIntfConflict` in the
 * result says which kinds of lines have to be checked afterwards. `canHaveSeveral`: the gateway can have several lines.
 */
export const setGatewayLines = async (
  session: DeviceSession,
  networkId: string,
  timeStamp: number,
  request: WanRequest,
  canHaveSeveral: boolean,
): Promise<WanResult> => {
  const { host, sid } = session;
  const { currentRoute: lineCount } = request;
  const checkIntfConflict: IntfConflictCheck = {};
  let currentLines: WanLine[];
  try {
    const document: WanLanConfig = await readPorts(host, sid);
    currentLines = document.wan ?? [];
    const wan = linesAfter(currentLines, request);
    const changedLines = wan.filter((line, index) => line !== currentLines[index]);
    if (changedLines.length || currentLines.length !== lineCount) {
      checkIntfConflict.isNeedCheckDhcp = changedLines.some(({ proto }) => proto === 'dhcp');
      checkIntfConflict.isNeedCheckPppoe = changedLines.some(({ proto }) => proto === 'pppoe');
      await writePorts(host, sid, { ...stamp(document, timeStamp), wan, wanNum: `${lineCount}`, networkId });
      await untilItAnswers(session);
    }
  } catch (error) {
    return { ...notSet(), ...(hasSessionEnded(error) && { code: 401 }), checkIntfConflict };
  }
  // Devices with one line may not know how traffic is shared.
  const needsSharing = lineCount > 1 || currentLines.length > 1 || (canHaveSeveral && (await mayBeShared(session)));
  if (needsSharing) {
    let result = await setWanFlowCtrlLines(lineCount, timeStamp, host, sid);
    if (result.code === 0) result = await setBalance(lineCount, session);
    if (result.code !== 0) return { ...result, checkIntfConflict };
  }
  return { ...done, checkIntfConflict };
};
