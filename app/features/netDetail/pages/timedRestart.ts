import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo } from '#/model/devices/getMasterInfo';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { tryWith } from '#/model/onSite/tryWith';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { createMasterDeviceWebTunnel, keepSelfLogin, type TunnelInfo } from '#/services/cloud/webTunnels';
import { errorMessage } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import {
  kestroGetTimedRebootConfig,
  kestroSetTimedRebootConfig,
  type TimedReboot,
} from '#/services/device/timedReboot';
import { isSamePlan, type RestartPlan } from './restartPlan';

type Reply = { success: boolean; msg: string; data?: TimedReboot };

type Work<T> = (host: Host, sid: Sid) => Promise<T>;
/** Runs work at a device, and renews a session that has ended. */
type DeviceRunner = <T>(work: Work<T>) => Promise<T>;

/** A main device, the way to it and its answer. */
type Asked = { name: string; at: DeviceRunner; reply: Reply };

const nameOf = ({ aliasName, productClass, serialNumber }: DeviceRecord) => aliasName || productClass || serialNumber;

let questions: Promise<unknown> = Promise.resolve();

/** Asks for one password at a time: several devices may need theirs at once. */
const askInTurn = (title: string, isWanted: () => boolean) => {
  const answer = questions.then(() => (isWanted() ? askDevicePassword(title) : undefined));
  questions = answer;
  return answer;
};

/** Opens a session with a password from the user, because the device has refused the cloud's. */
const askToLogIn = async (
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

const throughTunnel = (network: NetworkRecord, device: DeviceRecord): DeviceRunner => {
  const isHere = rememberScreen();
  const logIn = async () => {
    const { msg, deviceTunnelInfo } = await createMasterDeviceWebTunnel(network, device.serialNumber, true);
    const tunnel = deviceTunnelInfo?.webTunnel[0]?.tunnelInfo;
    if (!tunnel) throw new Error(msg);
    return { host: tunnel.weburl, sid: tunnel.kestroSid || (await askToLogIn(network, device, tunnel, isHere)) };
  };
  let door: { host: Host; sid: Sid } | undefined;
  return async (work) => {
    const { host, sid } = door ?? (await logIn());
    door = { host, sid };
    const first = await tryWith(() => work(host, sid));
    if (!first.isOver) return first.end();
    door = await logIn();
    return work(door.host, door.sid);
  };
};

const ask = async (name: string, atDevice: DeviceRunner, isSlow: boolean): Promise<Asked> => {
  const failed = (error: unknown) => ({ success: false, msg: errorMessage(error) });
  return {
    name,
    at: atDevice,
    reply: await atDevice((host, sid) => kestroGetTimedRebootConfig(host, sid, isSlow)).catch(failed),
  };
};

/** Reads the settings of every main device that is online. */
const askMainDevices = async ({
  network,
  fromNimbo,
}: NetworkTarget): Promise<{ asked: Asked[]; offline: string[] }> => {
  if (!fromNimbo) return { asked: [await ask('', (work) => atMainDevice(network, work), false)], offline: [] };
  const masters = await getMasterInfo(network, true);
  if (!masters.success) throw new Error(masters.msg);
  const online = masters.masterList.filter(isOnlineNow);
  if (!online.length) throw new Error(I18n.t('utils.noOnlineDev'));
  return {
    asked: await Promise.all(online.map((device) => ask(nameOf(device), throughTunnel(network, device), true))),
    offline: masters.masterList.filter((device) => !online.includes(device)).map(nameOf),
  };
};

const planOf = ({ enable, time }: TimedReboot = {}): RestartPlan => ({ isOn: enable === '1', schedule: time ?? '' });

/** The reason stands inside other texts, so "Error: " is removed. */
const reasonOf = ({ msg }: Reply) => msg.replace(/^Error: /, '');

export type TimedRestart = {
  plan: RestartPlan;
  /** The main devices are set differently; the plan is that of the first. */
  isMixed: boolean;
  /** Main devices that can't be asked or set now. */
  offline: string[];
};

export const readTimedRestart = async (target: NetworkTarget): Promise<TimedRestart> => {
  const { asked, offline } = await askMainDevices(target);
  const plans = asked.map(({ reply }) => {
    if (!reply.success) throw new Error(reasonOf(reply));
    return planOf(reply.data);
  });
  const [plan = planOf()] = plans;
  return { plan, isMixed: plans.some((otherPlan) => !isSamePlan(plan, otherPlan)), offline };
};

const setAt = async ({ at, reply }: Asked, changes: Partial<RestartPlan>, isSlow: boolean): Promise<unknown> => {
  if (!reply.success) throw new Error(reasonOf(reply));
  const wanted = { ...planOf(reply.data), ...changes };
  const isSet = async () => {
    const { data } = await ensureSuccess(at((host, sid) => kestroGetTimedRebootConfig(host, sid, isSlow)));
    return isSamePlan(planOf(data), wanted);
  };
  const set: Work<Pick<Reply, 'success' | 'msg'>> = (host, sid) =>
    kestroSetTimedRebootConfig(host, sid, wanted.schedule, wanted.isOn, isSlow);
  return writeAndVerify(() => ensureSuccess(at(set)), isSet);
};

/** Throws if a main device has refused. The others have the change by then. */
export const saveTimedRestart = async (target: NetworkTarget, changes: Partial<RestartPlan>): Promise<void> => {
  if (target.fromNimbo) await demandWriting(target.network);
  const { asked } = await askMainDevices(target);
  const ends = await Promise.allSettled(asked.map((device) => setAt(device, changes, target.fromNimbo)));
  const failures = ends.flatMap((end, atDevice) =>
    end.status === 'rejected' ? [{ name: asked[atDevice]?.name ?? '', error: end.reason }] : [],
  );
  const [first] = failures;
  if (!first) return;
  if (failures.length === asked.length) throw first.error;
  const names = listed(failures.map(({ name }) => name));
  throw new Error(I18n.t('netInfo.restartPartlySet', { names, reason: errorMessage(first.error) }));
};
