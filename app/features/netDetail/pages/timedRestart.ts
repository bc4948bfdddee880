import { stillHere } from '#/core/stillHere';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createMasterDeviceWebTunnel, keepSelfLogin, type TunnelInfo } from '#/services/cloud/webTunnels';
import { messageOf } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import {
  kestroGetTimedRebootConfig,
  kestroSetTimedRebootConfig,
  type TimedReboot,
} from '#/services/device/timedReboot';
import { isSamePlan, type RestartPlan } from './restartPlan';

type Place = { network: NetworkRecord; fromNimbo: boolean };
type Reply = { success: boolean; msg: string; data?: TimedReboot };

/** A main device, with the way to it and what it says of its settings. */
type Asked = { name: string; host?: Host; sid?: Sid; reply: Reply };

const nameOf = ({ aliasName, productClass, serialNumber }: DeviceRecord) => aliasName || productClass || serialNumber;

let questions: Promise<unknown> = Promise.resolve();

/** Several devices may need their passwords at once: one question comes after the other. */
const askInTurn = (title: string, isWanted: () => boolean) => {
  const answer = questions.then(() => (isWanted() ? askDevicePassword(title) : undefined));
  questions = answer;
  return answer;
};

/** A session by the user's own password, where the device has refused the one that the cloud has. */
const logInHimself = async (
  network: NetworkRecord,
  { serialNumber: sn, productClass }: DeviceRecord,
  { weburl }: TunnelInfo,
  isWanted: () => boolean,
): Promise<Sid> => {
  const title = I18n.t('NetInfoDetail.passwordOf', { device: productClass, sn });
  const ask = (isRefused: boolean) =>
    askInTurn(isRefused ? `${title}\n${I18n.t('kestroCommon.invalidPassword')}` : title, isWanted);
  const login = await openWithPassword({}, deviceAt(weburl).open, ask);
  if (!login) throw new Error(I18n.t('kestroCommon.invalidPassword'));
  keepSelfLogin(network, sn, login.opened, login.password);
  return login.opened;
};

const askThroughTunnel = async (network: NetworkRecord, device: DeviceRecord): Promise<Asked> => {
  const name = nameOf(device);
  const isHere = stillHere();
  const { msg, deviceTunnelInfo } = await createMasterDeviceWebTunnel(network, device.serialNumber, true);
  const tunnel = deviceTunnelInfo?.webTunnel[0]?.tunnelInfo;
  if (!tunnel) return { name, reply: { success: false, msg } };
  const { weburl: host, kestroSid } = tunnel;
  try {
    const sid = kestroSid || (await logInHimself(network, device, tunnel, isHere));
    return { name, host, sid, reply: await kestroGetTimedRebootConfig(host, sid, true) };
  } catch (error) {
    return { name, reply: { success: false, msg: messageOf(error) } };
  }
};

const askOnSite = async (network: NetworkRecord): Promise<Asked> => {
  const read = () => kestroGetTimedRebootConfig(network.mainDeviceUrl, network.kestroUserToken);
  const reply = await readAtMainDevice(network, read);
  return { name: '', host: network.mainDeviceUrl, sid: network.kestroUserToken, reply };
};

/** Every main device that is online answers for itself. */
const askMainDevices = async ({ network, fromNimbo }: Place): Promise<{ asked: Asked[]; offline: string[] }> => {
  if (!fromNimbo) return { asked: [await askOnSite(network)], offline: [] };
  const masters = await getMasterInfo(network, true);
  if (!masters.success) throw new Error(masters.msg);
  const online = masters.masterList.filter(({ onlineStatus }) => onlineStatus === 'ON');
  if (!online.length) throw new Error(I18n.t('utils.noOnlineDev'));
  return {
    asked: await Promise.all(online.map((device) => askThroughTunnel(network, device))),
    offline: masters.masterList.filter((device) => !online.includes(device)).map(nameOf),
  };
};

const planOf = ({ enable, time }: TimedReboot = {}): RestartPlan => ({ isOn: enable === '1', schedule: time ?? '' });

/** The reason alone, which comes as it stands inside other texts. */
const reasonOf = ({ msg }: Reply) => msg.replace(/^Error: /, '');

export type TimedRestart = {
  plan: RestartPlan;
  /** The main devices are set differently; the plan is that of the first. */
  isMixed: boolean;
  /** Main devices that can't be asked or set now. */
  offline: string[];
};

export const readTimedRestart = async (place: Place): Promise<TimedRestart> => {
  const { asked, offline } = await askMainDevices(place);
  const plans = asked.map(({ reply }) => {
    if (!reply.success) throw new Error(reasonOf(reply));
    return planOf(reply.data);
  });
  const [plan = planOf()] = plans;
  return { plan, isMixed: plans.some((other) => !isSamePlan(plan, other)), offline };
};

/** Fails when one of the main devices has not taken it; the others have by then. */
export const saveTimedRestart = async (place: Place, changes: Partial<RestartPlan>): Promise<void> => {
  if (place.fromNimbo) await demandWriting(place.network);
  const { asked } = await askMainDevices(place);
  const set = async ({ host, sid, reply }: Asked): Promise<Reply> => {
    if (!reply.success) return reply;
    const { isOn, schedule } = { ...planOf(reply.data), ...changes };
    return kestroSetTimedRebootConfig(host, sid, schedule, isOn, place.fromNimbo);
  };
  const answers = await Promise.all(asked.map(async (device) => ({ name: device.name, reply: await set(device) })));
  const refused = answers.filter(({ reply }) => !reply.success);
  const [first] = refused;
  if (!first) return;
  const reason = reasonOf(first.reply);
  if (refused.length === answers.length) throw new Error(reason);
  throw new Error(I18n.t('netInfo.restartPartlySet', { names: listed(refused.map(({ name }) => name)), reason }));
};
