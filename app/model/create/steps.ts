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
import { errorMessage, isFinal } from '#/services/device/DeviceError';
import { kestroGetNetworkId, kestroSetNetworkId } from '#/services/device/enrolment';
import { kestroGetNetworkGroup, kestroSetNetworkGroup } from '#/services/device/networkGroup';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { keepBegun } from './begun';
import { FAILED } from './newDevice';
import type { NetworkConfigRequest, NetworkData, StepOutcome } from './types';

/** One creation. Its session is renewed when it ends. */
export type Site = {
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
  /** Looks at the device: an earlier try, or one whose answer was lost, may have done it. Fails when it doesn't tell. */
  isDone?: () => Promise<boolean>;
};

export const done: StepOutcome = { code: 0, msg: '' };

/** What a failed step says: the device's own text, or the one that belongs to a number of ours. */
export const reasonOfStep = (msg: StepOutcome['msg']): string =>
  Object.values(Errorcode).find(({ code }) => `${code}` === `${msg}`)?.showmsg || `${msg}`;

export const SESSION_ENDED = 401;
/** The devices were set up or replaced meanwhile: only another discovery leads on. */
export const SET_UP_MEANWHILE = 1006;

type Reply = { code?: number; isUnanswered?: boolean };

const failedWith = ({ code, isUnanswered }: Reply, { code: msg }: { code: number }): StepOutcome =>
  [SESSION_ENDED, 2, 1002].includes(code ?? 0)
    ? { code: SESSION_ENDED, msg: Errorcode.pzxa_kestroTokenExpired.code }
    : { code: code || FAILED, msg, ...(isUnanswered && { isUnanswered }) };

/** What became of a write that gives a record. Only a refusal comes with words of the device's own. */
export const stepOutcomeOf = (reply: Reply & { msg?: string }, late: { code: number }): StepOutcome => {
  const { code, msg, isUnanswered } = reply;
  if (code === 0) return done;
  return code && msg && !isUnanswered ? { code, msg } : failedWith(reply, late);
};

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

const take = async (step: CreationStep): Promise<StepOutcome> => {
  if (await step.isDone?.().catch(() => false)) return done;
  const result = await attempt(step);
  return [0, SESSION_ENDED].includes(result.code) || result.isUnanswered ? result : attempt(step);
};

/**
 * Each step that isn't done is tried once more, unless the session has ended or nobody can see what became of it. Gives the
 * first result that is no success.
 */
export const takeInTurn = async (steps: CreationStep[]): Promise<StepOutcome> => {
  for (const step of steps) {
    const result = await take(step);
    if (result.code !== 0) return result;
  }
  return done;
};

/** What `kestroGetNetworkId` says of a session that the device doesn't know any more. */
export const UNKNOWN_SESSION = 1002;

/** Where the phone has come to other devices' Wi-Fi meanwhile, these answer at the same address. */
const signInTo = (address: string, serialNumber: string | undefined) => async (password: string) => {
  const sid = await deviceAt(address).open(password);
  await demandSameDevice(serialNumber, address, sid);
  return sid;
};

const isElsewhere = async ({ foundOn }: NetworkData) => {
  const ssid = foundOn && (await readCurrentSsid());
  return !!ssid && ssid !== foundOn;
};

/** Why only another discovery leads on, when no new session came. Otherwise the next step tells what is wrong. */
type Obstacle = string | undefined;

/** A device was replaced, or another one leads by now. */
const obstacleIn = async (error: unknown, networkData: NetworkData): Promise<Obstacle> => {
  console.log('no new session:', errorMessage(error));
  const isReplaced = error instanceof OtherNetwork && !(await isElsewhere(networkData));
  return isReplaced ? I18n.t('createNet2.otherDevice') : undefined;
};

/**
 * The user may have thought for long, and a new password ends older sessions. What the device was found with and refuses
 * by now is not sent again, since each try counts towards its lock.
 */
export const renewSession = async (site: Pick<Site, 'host' | 'sid' | 'networkData'>): Promise<Obstacle> => {
  const { host, sid, networkData } = site;
  if ((await kestroGetNetworkId(host, sid)).code !== UNKNOWN_SESSION) return undefined;
  try {
    const login = await openWithPassword(networkData, signInTo(host, networkData.masterList?.[0]?.serialNumber));
    // Others have refused it.
    if (!login && (await isElsewhere(networkData))) return undefined;
    Object.assign(networkData, { kestroPassword: login?.password, triedPassword: undefined });
    if (!login) return I18n.t('createNet2.otherPassword');
    networkData.kestroUserToken = login.opened;
    site.sid = login.opened;
    return undefined;
  } catch (error) {
    return obstacleIn(error, networkData);
  }
};

/**
 * The same for a gateway that isn't the main device: it takes the others' new password, which ends its session as well.
 * What it refuses is not sent again.
 */
export const renewGateway = async (site: Pick<Site, 'networkData' | 'mainDevice'>): Promise<Obstacle> => {
  const { networkData, mainDevice } = site;
  const { routeDevice: gateway, kestroPassword } = networkData;
  if (!gateway || gateway.serialNumber === mainDevice.serialNumber) return undefined;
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

/** Whether the devices are still free, or this network's own. */
const areFree = ({ networkId, networkData }: Site, present: string | number) =>
  belongsToNone(present) || [networkId, networkData.lnid].includes(`${present}`);

/** Notes the creation before anything is written, so that it can be taken up again. `newSsids`: the Wi-Fis that they get. */
export const begin = async (site: Site, newSsids?: string[]): Promise<StepOutcome> => {
  const { host, networkData, mainDevice, networkId, timeStamp, request } = site;
  const obstacle = await renewSession(site);
  if (obstacle) return { code: SET_UP_MEANWHILE, msg: obstacle };
  const { code, data } = await kestroGetNetworkId(host, site.sid);
  if (code === UNKNOWN_SESSION) return { code: SESSION_ENDED, msg: Errorcode.pzxa_kestroTokenExpired.code };
  const { kestroPassword, triedPassword, goesOn, foundOn } = networkData;
  // The devices may have what an earlier try gave them: it is forgotten only once they tell.
  if (code !== 0 && triedPassword) return { code: FAILED, msg: I18n.t('common.noAccess') };
  if (data && !areFree(site, data.networkId)) return { code: SET_UP_MEANWHILE, msg: I18n.t('createNet2.otherNetwork') };
  const { networkName, networkMgrPwd, placeDue } = request;
  const hasNew = kestroPassword === networkMgrPwd;
  await keepBegun({
    mainDeviceSn: mainDevice.serialNumber,
    // A router that no try has reached yet has what the devices had before the first.
    kestroPassword: (hasNew && goesOn?.formerPassword) || kestroPassword,
    foundOn,
    newSsids,
    networkId,
    networkName,
    networkMgrPwd,
    timeStamp,
    isFixed: !!goesOn?.isFixed,
    placeDue,
  });
  return done;
};

/** The administrator's password on all new devices. */
export const passwordStep = (site: Site): CreationStep => {
  const { host, networkData, networkId, request } = site;
  const newPassword = request.networkMgrPwd;
  return {
    run: async () => {
      if (!newPassword) return done;
      const network: OnSiteNetwork = { mainDeviceUrl: host, lnid: networkId, lgid: '0', kestroUserToken: site.sid };
      try {
        // Also when the main device has it already: others may have come since.
        await kestroSetKestroPassword(network, { newPassword }, false);
      } catch (error) {
        // It may refuse what it has.
        if (networkData.kestroPassword === newPassword && isFinal(error)) return done;
        networkData.triedPassword = network.triedPassword ?? networkData.triedPassword;
        return failedWith(error as Reply, Errorcode.pzxa_kestroPasswordSendTimeout);
      }
      networkData.kestroPassword = newPassword;
      await renewSession(site);
      return done;
    },
  };
};

/** The internet lines; `found` collects what is to be checked after them. */
export const linesStep = (site: Site, found: IntfConflictCheck): CreationStep => ({
  run: async () => {
    const { host, sid, networkData, networkId, timeStamp, request } = site;
    networkData.hasSetLines = true;
    const obstacle = await renewGateway(site);
    if (obstacle) return { code: SET_UP_MEANWHILE, msg: obstacle };
    const result = await configNetworkConfig(host, networkData, networkId, timeStamp, sid, request);
    Object.assign(found, result.checkIntfConflict);
    // A gateway may restart for them, which ends its sessions: with several lines before all is set.
    await renewSession(site);
    return result;
  },
});

/** Binds the main device to its network. */
export const groupStep = (site: Site): CreationStep => {
  const { host, mainDevice, networkId, timeStamp, request } = site;
  const { networkName } = request;
  const devSN = mainDevice.serialNumber;
  const isBound = async () => {
    const group = await kestroGetNetworkGroup(site.sid, host);
    // It may have none yet, or not answer.
    if (!group) await ensureSuccess(kestroGetNetworkId(host, site.sid));
    return `${group?.networkId}` === networkId && group?.networkName === networkName;
  };
  return {
    isDone: isBound,
    run: async () => {
      const answer = await kestroSetNetworkGroup(host, site.sid, {
        version: '1.0.0',
        configId: timeStamp,
        configTime: timeStamp,
        currentTime: timeStamp,
        networkId,
        networkName,
        parentGroupId: getDefaultPgId(),
        groupInfo: [{ groupId: '0', groupName: 'default', isDefault: 'true', deviceList: [{ devSN }] }],
      });
      // Some devices take it without a word.
      if (answer || (await isBound().catch(() => false))) return done;
      return failedWith(await kestroGetNetworkId(host, site.sid), Errorcode.pzxa_setNetworkGroupTimeout);
    },
  };
};

/** What makes the devices a network: from then on a discovery finds them configured. */
export const identityStep = (site: Site): CreationStep => {
  const { host, networkId, request } = site;
  const { networkName } = request;
  return {
    isDone: async () => {
      const { data } = await ensureSuccess(kestroGetNetworkId(host, site.sid));
      return `${data?.networkId}` === networkId && data?.networkName === networkName;
    },
    run: async () => {
      const identity = { networkName, networkId, groupId: '0', groupName: 'default', parentGroupId: getDefaultPgId() };
      const { code, isUnanswered } = await kestroSetNetworkId(host, site.sid, identity);
      return code === 0 ? done : failedWith({ code, isUnanswered }, Errorcode.pzxa_setNetworkTimeout);
    },
  };
};
