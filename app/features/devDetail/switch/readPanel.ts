import { ensureSuccess, unlessRefused } from '#/core/changes/ensureSuccess';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { atCloudIfSupported } from '#/model/cloud/atCloud';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { getFepPortInfoList } from '#/model/switch/fepPanel';
import { gatewayAddress } from '#/model/switch/gatewayAddress';
import { _loginLoqDevice } from '#/model/switch/loginSwitch';
import { getLoqPortInfoList } from '#/model/switch/loqPanel';
import { DeviceError } from '#/services/device/DeviceError';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import {
  getAggregationListFromNimbo,
  getAggregationSetNimbo,
  resetAggreProtList,
} from '#/services/switch/cloud/aggregation';
import type { Alarm } from '#/services/switch/cloud/care';
import { portsList, slotInfo } from '#/services/switch/cloud/panel';
import { loqGetMgrIpbyNeighbor } from '#/services/switch/loq/loqCare';
import { type AggregateGroup, type GroupPort, type SwitchSlot, switchCodes } from '#/services/switch/SwitchPort';
import { _getAggregationPort } from '#/services/switch/webApi/switchReads';
import { keepLogin, ofCloud, type SwitchInUse } from './switchInUse';

/** What is read of a switch first. The `Details` follow. */
export type Panel = {
  slots: SwitchSlot[];
  groups: AggregateGroup[];
  groupPorts: GroupPort[];
  aggregatePortAbility?: { memberNum: number; total: number };
  /** Of the whole switch, in watts. */
  power?: { max: number; used: number };
  alarms: Alarm[];
  /** The groups aren't read yet. */
  isPartial?: boolean;
};

const unreadError = (msg?: string) => new Error(msg || I18n.t('devDetail.notGetNewPortData'));

/** Reads all groups that the switch can have, with their members. */
const readGroups = async (device: SwitchInUse): Promise<Pick<Panel, 'groups' | 'groupPorts'>> => {
  if (device.isLoq) return { groups: [], groupPorts: [] };
  const { network, item } = device;
  // Throws without an answer: the ports of a group would look like single ones.
  const { data } = await atCloudIfSupported(network, () => getAggregationListFromNimbo(item.serialNumber));
  const groupPorts: GroupPort[] = data ?? [];
  const { data: rows } = await atCloudIfSupported(network, () => getAggregationSetNimbo(item.serialNumber));
  const members = new Map(resetAggreProtList(rows ?? []).map(({ aggregateport, lpid }) => [aggregateport, lpid]));
  const numbers = new Set([...groupPorts.map(({ aggregate_port }) => aggregate_port), ...members.keys()]);
  const groups = [...numbers].map((number) => ({ aggregateport: number, lpid: members.get(number) ?? [] }));
  return { groupPorts, groups };
};

/** Reads the switch as the cloud last collected it. `onPorts` gets the ports before the groups are read. */
export const readFromCloud = async (device: SwitchInUse, onPorts: (panel: Panel) => void): Promise<Panel> => {
  const { network, item } = device;
  const { serialNumber } = item;
  const boards = await ofCloud(device, () => slotInfo(serialNumber));
  const firstBoard = boards.success ? boards.data?.[0] : undefined;
  if (!firstBoard) throw unreadError(boards.msg);
  const { onlineModule = '', devId, slotId } = firstBoard;
  const panel = await portsList(network, serialNumber, onlineModule, devId, slotId);
  if (panel.code !== 0 || !panel.data?.length) throw unreadError(panel.msg);
  const { data: slots, diagnosisInfo: alarms = [] } = panel;
  onPorts({ slots, alarms, groups: [], groupPorts: [], isPartial: true });
  return { ...(await readGroups(device)), slots, alarms };
};

/** Signs in to the switch itself. Throws with a text for the user, or `Canceled` if he gives no password. */
export const login = async ({ network, item }: SwitchInUse): Promise<void> => {
  const { code, msg } = await _loginLoqDevice(item, network);
  if (code !== 0) throw new DeviceError(msg || I18n.t('devDetail.getDevInfoAbnormal'), code);
  keepLogin({ network, item });
};

/** Asks the main device for the switch's present address, because it can change. */
export const findAddress = async ({ network, item, isLoq }: SwitchInUse): Promise<void> => {
  // Only this command notices that the main device's session has ended, and renews it.
  if (!(await atMainDevice(network, kestroSysinfoUrl).catch(() => undefined))) return;
  const { serialNumber: sn } = item;
  const ip = isLoq
    ? (await loqGetMgrIpbyNeighbor(network.kestroUserToken ?? '', sn)).device?.ip
    : (await getDeviceInfo(network, false, sn)).data?.localIp;
  if (ip) item.ip = ip;
};

const readPorts = async (device: SwitchInUse) => {
  const { network, item, isLoq } = device;
  const { ip = '', kestroUserToken = '' } = item;
  const model = plainModel(item.productClass || `${item.deviceType ?? ''}`);
  if (isLoq) return { ...(await getLoqPortInfoList(ip, kestroUserToken, model)), dataPoe: undefined };
  // The page opens even if the main device is offline.
  const gatewayMac = await gatewayAddress(network).catch(() => undefined);
  return getFepPortInfoList(ip, kestroUserToken, model, gatewayMac);
};

const RETRIES = 10;

/** Reads the ports from the switch itself. Waits if it doesn't answer, and signs in again if its session has ended. */
const readPortsPatiently = async (device: SwitchInUse, stopFlag: StopFlag) => {
  if (!device.item.kestroUserToken) await login(device);
  let reply = await readPorts(device);
  for (let tries = 0; reply.code === switchCodes.unreachable && tries < RETRIES && !stopFlag.stop; tries++) {
    await commonDelay(1000);
    reply = await readPorts(device);
  }
  if (reply.code !== switchCodes.wrongPassword) return reply;
  await login(device);
  return readPorts(device);
};

/** Reads the switch itself, which may not answer for some seconds after a change. */
export const readOnSite = async (device: SwitchInUse, stopFlag: StopFlag): Promise<Panel> => {
  const reply = await readPortsPatiently(device, stopFlag);
  if (reply.code === switchCodes.unreachable) throw unreadError(I18n.t('devDetail.notGetSwDevDetail'));
  if (reply.code !== 0 || !reply.data?.length) throw unreadError(reply.msg);
  const { data: slots, dataPoe } = reply;
  if (device.isLoq) return { slots, groups: [], groupPorts: [], alarms: [] };
  const { aggregatePortAbility, aggregatePortData = [] } = reply as Awaited<ReturnType<typeof getFepPortInfoList>>;
  const groups = (await unlessRefused(() => ensureSuccess(_getAggregationPort(device))))?.data ?? [];
  const power = dataPoe && { max: Number(dataPoe.power_total) || 0, used: Number(dataPoe.power_cons) || 0 };
  return { slots, groups, groupPorts: aggregatePortData, aggregatePortAbility, power, alarms: [] };
};
