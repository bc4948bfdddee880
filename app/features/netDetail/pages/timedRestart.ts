import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getMasterInfo, learnMasters } from '#/model/devices/getMasterInfo';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { otherMasters } from '#/model/devices/leader';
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

/** A main device, the way to it and its present settings. */
type MainDevice = { name: string; atDevice: DeviceRunner; reply: Reply };

const nameOf = ({ aliasName, productClass, serialNumber }: DeviceRecord) => aliasName || productClass || serialNumber;

let questions: Promise<unknown> = Promise.resolve();

/** Asks for one password at a time: several devices may need theirs at once. */
const askInTurn = (title: string, isWanted: () => boolean) => {
  const answer = questions.then(() => (isWanted() ? askDevicePassword(title) : undefined));
  questions = answer;
  return answer;
};

/**
 * Opens a session with a password from the user, because the device has refused the cloud's. `isWanted`: whether to ask
 * still.
 */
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
  keepSelfLogin(network, sn, login.session, login.password);
  return login.session;
};

/**
 * Returns a function that runs commands at a device through the cloud. It logs in once, and again if the session has
 * ended. If the device refuses the password that the cloud has, asks the user for it.
 */
const runnerThroughTunnel = (network: NetworkRecord, device: DeviceRecord): DeviceRunner => {
  const isStillOpen = rememberScreen();
  const logIn = async () => {
    // `true`: also returns a tunnel to a device that refuses the cloud's password, but then without a session.
    const { msg, deviceTunnelInfo } = await createMasterDeviceWebTunnel(network, device.serialNumber, true);
    const tunnel = deviceTunnelInfo?.webTunnel[0]?.tunnelInfo;
    if (!tunnel) throw new Error(msg);
    return { host: tunnel.weburl, sid: tunnel.kestroSid || (await askToLogIn(network, device, tunnel, isStillOpen)) };
  };
  let session: { host: Host; sid: Sid } | undefined;
  return async (work) => {
    const { host, sid } = session ?? (await logIn());
    session = { host, sid };
    // `finish` returns what the work has returned, or throws its error.
    const { isSessionOver, finish } = await tryWith(() => work(host, sid));
    if (!isSessionOver) return finish();
    session = await logIn();
    return work(session.host, session.sid);
  };
};

/** Reads the settings of a main device. `isSlow`: it is reached through the cloud. */
const readMainDevice = async (name: string, atDevice: DeviceRunner, isSlow: boolean): Promise<MainDevice> => {
  const reply = atDevice((host, sid) => kestroGetTimedRebootConfig(host, sid, isSlow));
  const failed = (error: unknown) => ({ success: false, msg: errorMessage(error) });
  return { name, atDevice, reply: await reply.catch(failed) };
};

type MainDevices = { mainDevices: MainDevice[] } & Pick<TimedRestart, 'offlineDevices' | 'otherDevices'>;

/**
 * Reads the restart schedules of the network's main devices: through the cloud (`fromNimbo`) those of all that are
 * online, on site only that of the one that answers. Also returns the names of the main devices that weren't asked.
 */
const readMainDevices = async ({ network, fromNimbo }: NetworkTarget): Promise<MainDevices> => {
  if (!fromNimbo) {
    const [mainDevice] = await Promise.all([
      // Messages name a device only if there are several.
      readMainDevice('', (work) => atMainDevice(network, work), false),
      learnMasters(network),
    ]);
    return { mainDevices: [mainDevice], offlineDevices: [], otherDevices: otherMasters(network).map(nameOf) };
  }
  const masters = await getMasterInfo(network, true);
  if (!masters.success) throw new Error(masters.msg);
  const onlineDevices = masters.masterList.filter(isOnlineNow);
  if (!onlineDevices.length) throw new Error(I18n.t('utils.noOnlineDev'));
  return {
    mainDevices: await Promise.all(
      onlineDevices.map((device) => readMainDevice(nameOf(device), runnerThroughTunnel(network, device), true)),
    ),
    offlineDevices: masters.masterList.filter((device) => !onlineDevices.includes(device)).map(nameOf),
    otherDevices: [],
  };
};

const planOf = ({ enable, time }: TimedReboot = {}): RestartPlan => ({ isOn: enable === '1', schedule: time ?? '' });

/** Returns why a device refused. The reason stands inside other texts, so "Error: " is removed. */
const reasonOf = ({ msg }: Reply) => msg.replace(/^Error: /, '');

export type TimedRestart = {
  plan: RestartPlan;
  /** The main devices are set differently; the plan is that of the first. */
  isMixed: boolean;
  /** Main devices that can't be asked or set now. */
  offlineDevices: string[];
  /** Main devices elsewhere in the network, which can't be set from here. */
  otherDevices: string[];
};

export const readTimedRestart = async (target: NetworkTarget): Promise<TimedRestart> => {
  const { mainDevices, ...leftOut } = await readMainDevices(target);
  const plans = mainDevices.map(({ reply }) => {
    if (!reply.success) throw new Error(reasonOf(reply));
    return planOf(reply.data);
  });
  const [plan = planOf()] = plans;
  return { plan, isMixed: plans.some((otherPlan) => !isSamePlan(plan, otherPlan)), ...leftOut };
};

/** Changes the plan of one main device. */
const changePlan = async (
  { atDevice, reply }: MainDevice,
  changes: Partial<RestartPlan>,
  isSlow: boolean,
): Promise<unknown> => {
  if (!reply.success) throw new Error(reasonOf(reply));
  const newPlan = { ...planOf(reply.data), ...changes };
  const isSet = async () => {
    const { data } = await ensureSuccess(atDevice((host, sid) => kestroGetTimedRebootConfig(host, sid, isSlow)));
    return isSamePlan(planOf(data), newPlan);
  };
  const set: Work<Pick<Reply, 'success' | 'msg'>> = (host, sid) =>
    kestroSetTimedRebootConfig(host, sid, newPlan.schedule, newPlan.isOn, isSlow);
  return writeAndVerify(() => ensureSuccess(atDevice(set)), isSet);
};

/** Changes the plans of all main devices. Throws if one of them has refused. The others have the change by then. */
export const saveTimedRestart = async (target: NetworkTarget, changes: Partial<RestartPlan>): Promise<void> => {
  if (target.fromNimbo) await demandWriting(target.network);
  const { mainDevices } = await readMainDevices(target);
  const results = await Promise.allSettled(
    mainDevices.map((mainDevice) => changePlan(mainDevice, changes, target.fromNimbo)),
  );
  const failures = results.flatMap((result, index) =>
    result.status === 'rejected' ? [{ name: mainDevices[index]?.name ?? '', error: result.reason }] : [],
  );
  const [firstFailure] = failures;
  if (!firstFailure) return;
  if (failures.length === mainDevices.length) throw firstFailure.error;
  const names = listed(failures.map(({ name }) => name));
  throw new Error(I18n.t('netInfo.restartPartlySet', { names, reason: errorMessage(firstFailure.error) }));
};
