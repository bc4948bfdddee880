import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { Errorcode } from '#/core/constants/Errorcode';
import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import { I18n } from '#/core/text/I18n';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { belongsToNone } from '#/model/conflict/ConflictDevice';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { kestroSetKestroPassword } from '#/model/onSite/adminPassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import type { OnSiteNetwork } from '#/model/onSite/keepOnRecord';
import { openUnasked, openWithPassword } from '#/model/onSite/knownPasswords';
import { demandSameDevice, OtherNetwork } from '#/model/onSite/ownNetwork';
import type { IntfConflictCheck } from '#/model/wan/WanConfig';
import { configNetworkConfig } from '#/model/wan/wanLibrary';
import { errorMessage, isFinal, isRefusal } from '#/services/device/DeviceError';
import type { DeviceResult } from '#/services/device/deviceCommand';
import { kestroGetNetworkId, kestroSetNetworkId, type NetworkIdentity } from '#/services/device/enrolment';
import { kestroGetNetworkGroup, kestroSetNetworkGroup } from '#/services/device/networkGroup';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { CREATION_FAILED } from './newDevice';
import type { NetworkConfigRequest, NetworkData, StepOutcome } from './types';
import { storeUnfinishedProject } from './unfinishedProjects';

/** One creation. `sid` is renewed when the session ends. */
export type SetupTarget = {
  host: string;
  sid: string;
  networkData: NetworkData;
  mainDevice: DeviceRecord;
  networkId: string;
  timeStamp: number;
  request: NetworkConfigRequest;
};

export type CreationStep = {
  run: () => Promise<StepOutcome>;
  /**
   * Asks the device whether the step is done: an earlier attempt may have done it, or one whose answer was lost. Throws
   * if the device doesn't tell.
   */
  isDone?: () => Promise<boolean>;
};

export const done: StepOutcome = { code: 0, msg: '' };

/** Returns the message of a failed step: the device's own text, or that of one of our error codes. */
export const reasonOfStep = (msg: StepOutcome['msg']): string =>
  Object.values(Errorcode).find(({ code }) => `${code}` === `${msg}`)?.showmsg || `${msg}`;

export const SESSION_ENDED = 401;
/** The devices were set up or replaced meanwhile, so they have to be discovered again. */
export const SET_UP_MEANWHILE = 1006;

type Reply = { code?: number; isUnanswered?: boolean };

/** Returns the outcome of a failed step, with the code of our own text. */
const failureOf = ({ code, isUnanswered }: Reply, { code: msg }: { code: number }): StepOutcome =>
  [SESSION_ENDED, 2, 1002].includes(code ?? 0)
    ? { code: SESSION_ENDED, msg: Errorcode.pzxa_kestroTokenExpired.code }
    : { code: code || CREATION_FAILED, msg, ...(isUnanswered && { isUnanswered }) };

/** Converts the reply to a write. A refusal has a text from the device, any other failure that of `errorCode`. */
export const stepOutcomeOf = (reply: Reply & { msg?: string }, errorCode: { code: number }): StepOutcome => {
  const { code, msg, isUnanswered } = reply;
  if (code === 0) return done;
  return code && msg && !isUnanswered ? { code, msg } : failureOf(reply, errorCode);
};

/** The code of `toNumberedFailure` if no valid answer came. */
const NO_VALID_ANSWER = 1005;

/** Returns the outcome of a write that the device has refused, with its reason. Undefined if it hasn't refused. */
const refusalIn = ({ code, msg, isUnanswered, isSessionOver }: DeviceResult): StepOutcome | undefined => {
  const hasRefused = ![0, SESSION_ENDED, NO_VALID_ANSWER].includes(code) && !isUnanswered && !isSessionOver;
  return hasRefused ? { code, msg: msg || I18n.t('utils.deviceRefused') } : undefined;
};

/** Runs a step. If its answer is lost, asks the device whether it is done. */
const attempt = async ({ run, isDone }: CreationStep): Promise<StepOutcome> => {
  let result = done;
  const change = async () => {
    result = await run();
    if (result.isUnanswered) throw new Unanswered();
  };
  try {
    await writeAndVerify(change, isDone);
    return result.isUnanswered ? done : result;
  } catch (error) {
    if (error instanceof Unanswered) return { ...result, msg: error.message };
    return { ...result, isUnanswered: undefined };
  }
};

const runStep = async (step: CreationStep): Promise<StepOutcome> => {
  if (await step.isDone?.().catch(() => false)) return done;
  const result = await attempt(step);
  const isOver = result.code === 0 || result.code === SESSION_ENDED || result.isUnanswered;
  return isOver ? result : attempt(step);
};

/**
 * Runs the steps in turn. Returns the first failure, or `done`. A failed step is tried once more, unless the session
 * has ended or nobody knows whether it was done.
 */
export const runCreationSteps = async (steps: CreationStep[]): Promise<StepOutcome> => {
  for (const step of steps) {
    const result = await runStep(step);
    if (result.code !== 0) return result;
  }
  return done;
};

/** The code that `kestroGetNetworkId` returns if the device doesn't know the session any more. */
export const UNKNOWN_SESSION = 1002;

/**
 * Signs in and checks the serial number: if the phone has joined another Wi-Fi, another device answers at the same
 * address.
 */
const signInTo = (address: string, serialNumber: string | undefined) => async (password: string) => {
  const sid = await deviceAt(address).open(password);
  await demandSameDevice(serialNumber, address, sid);
  return sid;
};

const isElsewhere = async ({ foundOn }: NetworkData) => {
  const ssid = foundOn && (await readCurrentSsid());
  return !!ssid && ssid !== foundOn;
};

/**
 * Why the devices have to be discovered again. Without it, there is either a session or the next step tells what is
 * wrong.
 */
type Obstacle = string | undefined;

/** Returns the obstacle if a device was replaced, or another one leads the network by now. */
const obstacleIn = async (error: unknown, networkData: NetworkData): Promise<Obstacle> => {
  console.log('no new session:', errorMessage(error));
  const isReplaced = error instanceof OtherNetwork && !(await isElsewhere(networkData));
  return isReplaced ? I18n.t('createNet2.otherDevice') : undefined;
};

/**
 * Signs in to the main device again if the session has ended: the user may have waited for long, and a new password
 * ends older sessions. Returns a text if the devices have to be discovered again. A password that the device refuses is
 * forgotten, because each attempt counts towards its lock.
 */
export const renewSession = async (target: Pick<SetupTarget, 'host' | 'sid' | 'networkData'>): Promise<Obstacle> => {
  const { host, sid, networkData } = target;
  if ((await kestroGetNetworkId(host, sid)).code !== UNKNOWN_SESSION) return undefined;
  try {
    const login = await openWithPassword(networkData, signInTo(host, networkData.masterList?.[0]?.serialNumber));
    // The phone is on another Wi-Fi, where other devices have refused the password.
    if (!login && (await isElsewhere(networkData))) return undefined;
    networkData.kestroPassword = login?.password;
    networkData.triedPassword = undefined;
    if (!login) return I18n.t('createNet2.otherPassword');
    networkData.kestroUserToken = login.session;
    target.sid = login.session;
    return undefined;
  } catch (error) {
    return obstacleIn(error, networkData);
  }
};

/**
 * Signs in again to the gateway if it isn't the main device and its session has ended. A new password for the network
 * also becomes the gateway's, and ends its sessions. Never asks the user for a password. Returns a text if the devices
 * have to be discovered again.
 */
export const renewGatewaySession = async (
  target: Pick<SetupTarget, 'networkData' | 'mainDevice'>,
): Promise<Obstacle> => {
  const { networkData, mainDevice } = target;
  const { routeDevice: gateway, kestroPassword } = networkData;
  if (!gateway || gateway.serialNumber === mainDevice.serialNumber) return undefined;
  // Command-line routers have their own login: `renewRouterSession`.
  if (isKumaKov(gateway.productClass, gateway.softwareVersion)) return undefined;
  const { serialNumber: lnid, localIp = '', kestroSid = '' } = gateway;
  if ((await kestroGetNetworkId(localIp, kestroSid)).code !== UNKNOWN_SESSION) return undefined;
  try {
    gateway.kestroSid = (await openUnasked({ lnid, kestroPassword }, localIp, signInTo(localIp, lnid))) ?? kestroSid;
    return undefined;
  } catch (error) {
    return obstacleIn(error, networkData);
  }
};

/** Whether the devices still belong to no network, or to this one. */
const areFree = ({ networkId, networkData }: SetupTarget, currentNetworkId: string | number) =>
  belongsToNone(currentNetworkId) || [networkId, networkData.lnid].includes(`${currentNetworkId}`);

/**
 * Returns the Internet lines that the user has entered, or undefined if he has left any as it was: that may be set
 * elsewhere before he goes on.
 */
const enteredLinesOf = ({ wanConfigMap, currentRoute: lineCount, isNeedConfigNet }: NetworkConfigRequest) =>
  isNeedConfigNet === false || Object.keys(wanConfigMap).length < lineCount ? undefined : wanConfigMap;

/**
 * Checks that the devices can still become this network, and notes the creation on the phone, so that it can be
 * continued later. If the phone is too full for the note, asks the user whether to go on. Nothing is written to the
 * devices yet. `newSsids`: the Wi-Fis that they get.
 */
export const beginCreation = async (target: SetupTarget, newSsids?: string[]): Promise<StepOutcome> => {
  const { host, networkData, mainDevice, networkId, timeStamp, request } = target;
  const obstacle = await renewSession(target);
  if (obstacle) return { code: SET_UP_MEANWHILE, msg: obstacle };
  const { code, data } = await kestroGetNetworkId(host, target.sid);
  if (code === UNKNOWN_SESSION) return { code: SESSION_ENDED, msg: Errorcode.pzxa_kestroTokenExpired.code };
  const { kestroPassword, triedPassword, networkToJoin, foundOn } = networkData;
  // An earlier attempt may have given the devices `triedPassword`. Its note has that password, and stays until they
  // answer. If there is no such password, the next step finds out whether they answer.
  if (code !== 0 && triedPassword) return { code: CREATION_FAILED, msg: I18n.t('common.noAccess') };
  if (data && !areFree(target, data.networkId))
    return { code: SET_UP_MEANWHILE, msg: I18n.t('createNet2.otherNetwork') };
  const { networkName, networkMgrPwd, placeDue } = request;
  const hasNewPassword = kestroPassword === networkMgrPwd;
  await storeUnfinishedProject({
    mainDeviceSn: mainDevice.serialNumber,
    // If an earlier attempt has set the new password, a router that it didn't reach still has the former one.
    kestroPassword: (hasNewPassword && networkToJoin?.formerPassword) || kestroPassword,
    foundOn,
    newSsids,
    networkId,
    networkName,
    networkMgrPwd,
    timeStamp,
    enteredLines: enteredLinesOf(request),
    isFixed: !!networkToJoin?.isFixed,
    placeDue,
  });
  return done;
};

/** Returns the step that sets the administrator's password on all new devices. */
export const passwordStep = (target: SetupTarget): CreationStep => {
  const { host, networkData, networkId, request } = target;
  const newPassword = request.networkMgrPwd;
  return {
    run: async () => {
      if (!newPassword) return done;
      const network: OnSiteNetwork = { mainDeviceUrl: host, lnid: networkId, lgid: '0', kestroUserToken: target.sid };
      try {
        // It is sent even if the main device has it already: other devices may have been added since.
        await kestroSetKestroPassword(network, { newPassword }, false);
      } catch (error) {
        // The device may refuse the password that it has already.
        if (networkData.kestroPassword === newPassword && isFinal(error)) return done;
        networkData.triedPassword = network.triedPassword ?? networkData.triedPassword;
        const failure = failureOf(error as Reply, Errorcode.pzxa_kestroPasswordSendTimeout);
        return isRefusal(error) && failure.code !== SESSION_ENDED ? { ...failure, msg: error.message } : failure;
      }
      networkData.kestroPassword = newPassword;
      await renewSession(target);
      return done;
    },
  };
};

/** Sets the Internet lines. `lineConflicts` collects the conflicts that have to be checked afterwards. */
export const linesStep = (target: SetupTarget, lineConflicts: IntfConflictCheck): CreationStep => ({
  run: async () => {
    const { host, sid, networkData, networkId, timeStamp, request } = target;
    networkData.hasSetLines = true;
    const obstacle = await renewGatewaySession(target);
    if (obstacle) return { code: SET_UP_MEANWHILE, msg: obstacle };
    const result = await configNetworkConfig(host, networkData, networkId, timeStamp, sid, request);
    Object.assign(lineConflicts, result.checkIntfConflict);
    // The gateway may restart for its lines, which ends its sessions. If there are several, that may happen before all
    // are set.
    await renewSession(target);
    return result;
  },
});

/** Returns the step that tells the main device which network it belongs to, and that it is in the default group. */
export const groupStep = (target: SetupTarget): CreationStep => {
  const { host, mainDevice, networkId, timeStamp, request } = target;
  const { networkName } = request;
  const devSN = mainDevice.serialNumber;
  const isBound = async () => {
    const group = await kestroGetNetworkGroup(target.sid, host);
    // No group may mean that the device has none yet, or that it doesn't answer.
    if (!group) await ensureSuccess(kestroGetNetworkId(host, target.sid));
    return `${group?.networkId}` === networkId && group?.networkName === networkName;
  };
  return {
    isDone: isBound,
    run: async () => {
      const reply = await kestroSetNetworkGroup(host, target.sid, {
        version: '1.0.0',
        configId: timeStamp,
        configTime: timeStamp,
        currentTime: timeStamp,
        networkId,
        networkName,
        parentGroupId: getDefaultPgId(),
        groupInfo: [{ groupId: '0', groupName: 'default', isDefault: 'true', deviceList: [{ devSN }] }],
      });
      // Some devices accept it without returning data.
      if ((reply.success && reply.data) || (await isBound().catch(() => false))) return done;
      const refusal = refusalIn(reply);
      return refusal ?? failureOf(await kestroGetNetworkId(host, target.sid), Errorcode.pzxa_setNetworkGroupTimeout);
    },
  };
};

/** Returns the step that gives all devices the network's id and name. From then on, they count as set up. */
export const identityStep = (target: SetupTarget): CreationStep => {
  const { host, networkId, request } = target;
  const { networkName } = request;
  return {
    isDone: async () => {
      const { data } = await ensureSuccess(kestroGetNetworkId(host, target.sid));
      return `${data?.networkId}` === networkId && data?.networkName === networkName;
    },
    run: async () => {
      const identity: NetworkIdentity = {
        networkName,
        networkId,
        groupId: '0',
        groupName: 'default',
        parentGroupId: getDefaultPgId(),
      };
      const reply = await kestroSetNetworkId(host, target.sid, identity);
      if (reply.code === 0) return done;
      return refusalIn(reply) ?? failureOf(reply, Errorcode.pzxa_setNetworkTimeout);
    },
  };
};
