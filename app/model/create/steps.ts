import { Errorcode } from '#/core/constants/Errorcode';
import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { kestroSetKestroPassword } from '#/model/onSite/adminPassword';
import { deviceAt } from '#/model/onSite/deviceAccess';
import type { OnSiteNetwork } from '#/model/onSite/keepOnRecord';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import type { IntfConflictCheck, StepResult } from '#/model/wan/WanConfig';
import { configNetworkConfig } from '#/model/wan/wanLibrary';
import { messageOf } from '#/services/device/DeviceError';
import { kestroGetNetworkId, kestroSetNetworkId } from '#/services/device/enrolment';
import { kestroGetNetworkGroup, kestroSetNetworkGroup } from '#/services/device/networkGroup';
import { keepBegun } from './begun';
import { FAILED } from './newDevice';
import type { NetworkConfigRequest, NetworkData } from './types';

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

export type Step = {
  run: () => Promise<StepResult>;
  /** By an earlier try, perhaps one whose answer was lost. */
  isDone?: () => Promise<boolean>;
};

export const done: StepResult = { code: 0, msg: '' };

/** What a failed step says: the device's own text, or the one that belongs to a number of ours. */
export const reasonOfStep = (msg: StepResult['msg']): string =>
  Object.values(Errorcode).find(({ code }) => `${code}` === `${msg}`)?.showmsg || `${msg}`;

const SESSION_ENDED = 401;
/** No proper answer came: the device may have done what it was told. */
export const UNANSWERED = 1005;
/** Somebody else has set up the devices meanwhile: only another discovery leads on. */
export const OTHER_PASSWORD = 1006;

const failedWith = (code: number | undefined, { code: msg }: { code: number }): StepResult =>
  [SESSION_ENDED, 2, 1002].includes(code ?? 0)
    ? { code: SESSION_ENDED, msg: Errorcode.pzxa_kestroTokenExpired.code }
    : { code: code || FAILED, msg };

const take = async ({ run, isDone }: Step): Promise<StepResult> => {
  if (await isDone?.()) return done;
  const result = await run();
  if (result.code === 0 || result.code === SESSION_ENDED) return result;
  return (await isDone?.()) ? done : run();
};

/** Each step that fails is tried once more, unless the session has ended. Gives the first result that is no success. */
export const takeInTurn = async (steps: Step[]): Promise<StepResult> => {
  for (const step of steps) {
    const result = await take(step);
    if (result.code !== 0) return result;
  }
  return done;
};

/** What `kestroGetNetworkId` says of a session that the device doesn't know any more. */
export const ENDED = 1002;

/**
 * The user may have thought for long, and a new password ends older sessions. False when the device refuses what it was
 * found with; that is not sent again, since each try counts towards its lock.
 */
export const renewSession = async (site: Pick<Site, 'host' | 'sid' | 'networkData'>): Promise<boolean> => {
  const { host, sid, networkData } = site;
  if ((await kestroGetNetworkId(host, sid)).code !== ENDED) return true;
  try {
    const login = await openWithPassword(networkData, deviceAt(host).open);
    Object.assign(networkData, { kestroPassword: login?.password, triedPassword: undefined });
    if (!login) return false;
    networkData.kestroUserToken = login.opened;
    site.sid = login.opened;
  } catch (error) {
    console.log('no new session, as the next step will tell:', messageOf(error));
  }
  return true;
};

/** Notes the creation before anything is written, so that it can be taken up again. */
export const begin = async (site: Site): Promise<StepResult> => {
  const { networkData, mainDevice, networkId, timeStamp, request } = site;
  if (!(await renewSession(site))) return { code: OTHER_PASSWORD, msg: I18n.t('createNet2.otherPassword') };
  const { kestroPassword, goesOn, foundOn } = networkData;
  const { networkName, networkMgrPwd } = request;
  await keepBegun({
    mainDeviceSn: mainDevice.serialNumber,
    kestroPassword,
    foundOn,
    networkId,
    networkName,
    networkMgrPwd,
    timeStamp,
    isFixed: !!goesOn?.isFixed,
  });
  return done;
};

/** The administrator's password on all new devices. */
export const passwordStep = (site: Site): Step => {
  const { host, networkData, networkId, request } = site;
  const newPassword = request.networkMgrPwd;
  return {
    isDone: async () => !newPassword || networkData.kestroPassword === newPassword,
    run: async () => {
      const network: OnSiteNetwork = { mainDeviceUrl: host, lnid: networkId, lgid: '0', kestroUserToken: site.sid };
      try {
        await kestroSetKestroPassword(network, { newPassword }, false);
      } catch (error) {
        networkData.triedPassword = network.triedPassword ?? networkData.triedPassword;
        return failedWith((error as { code?: number }).code, Errorcode.pzxa_kestroPasswordSendTimeout);
      }
      networkData.kestroPassword = newPassword;
      await renewSession(site);
      return done;
    },
  };
};

/** The internet lines; `found` collects what is to be checked after them. */
export const linesStep = (site: Site, found: IntfConflictCheck): Step => ({
  run: async () => {
    const { host, sid, networkData, networkId, timeStamp, request } = site;
    networkData.hasSetLines = true;
    const result = await configNetworkConfig(host, networkData, networkId, timeStamp, sid, request);
    Object.assign(found, result.checkIntfConflict);
    return result;
  },
});

/** Binds the main device to its network. */
export const groupStep = (site: Site): Step => {
  const { host, mainDevice, networkId, timeStamp, request } = site;
  const { networkName } = request;
  const devSN = mainDevice.serialNumber;
  const isBound = async () => {
    const group = await kestroGetNetworkGroup(site.sid, host);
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
      if (answer || (await isBound())) return done;
      return failedWith((await kestroGetNetworkId(host, site.sid)).code, Errorcode.pzxa_setNetworkGroupTimeout);
    },
  };
};

/** What makes the devices a network: from then on a discovery finds them configured. */
export const identityStep = (site: Site): Step => {
  const { host, networkId, request } = site;
  const { networkName } = request;
  return {
    isDone: async () => {
      const { data } = await kestroGetNetworkId(host, site.sid);
      return `${data?.networkId}` === networkId && data?.networkName === networkName;
    },
    run: async () => {
      const identity = { networkName, networkId, groupId: '0', groupName: 'default', parentGroupId: getDefaultPgId() };
      const { code, msg } = await kestroSetNetworkId(host, site.sid, identity);
      return code === 0 ? { code, msg } : failedWith(code, Errorcode.pzxa_setNetworkTimeout);
    },
  };
};
