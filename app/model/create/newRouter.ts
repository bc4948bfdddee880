import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Errorcode } from '#/core/constants/Errorcode';
import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { IntfConflictCheck } from '#/model/wan/WanConfig';
import { kovLogin, kovSetWebPassword } from '#/services/device/kov/access';
import { type IntfConflict, kovCheckIntfConflict } from '#/services/device/kov/interfaces';
import { parseOutput } from '#/services/device/kov/kovCall';
import {
  kovGetNetworkIdInfo,
  kovSetCwmp,
  kovSetNetworkIdInfo,
  kovSetTime,
  type NewNetwork,
} from '#/services/device/kov/system';
import { type CreationStep, done, type SetupTarget, stepOutcomeOf } from './steps';
import type { StepOutcome } from './types';

const WRONG_PASSWORD = 3;

/**
 * Signs in to a router that is configured by command lines, with the first of the passwords that it accepts, and keeps
 * the session in its record. Returns the router's refusal if it accepts none.
 */
export const openRouter = async (
  router: DeviceRecord,
  passwords: string[],
): Promise<{ code: number; msg?: string; isRefused?: boolean }> => {
  let answer: Awaited<ReturnType<typeof kovLogin>> = { code: WRONG_PASSWORD };
  for (const webPassword of new Set(passwords)) {
    const login = await kovLogin(router.localIp ?? '', webPassword);
    if (login.code === 0 && login.kestroSid) {
      router.kestroSid = login.kestroSid;
      router.webPassword = webPassword;
      router.triedPassword = undefined;
      return { code: 0 };
    }
    // The user reads the answer to the first password, because that is the one that he knows.
    if (answer.msg === undefined) answer = login;
    if (login.code !== WRONG_PASSWORD) break;
  }
  return { code: answer.code || -1, msg: answer.msg, isRefused: answer.code === WRONG_PASSWORD };
};

const identityIn = ({ data }: Awaited<ReturnType<typeof kovGetNetworkIdInfo>>) =>
  typeof data === 'string' ? parseOutput(data) : data;

const SESSION_ENDED = 401;

/** Renews the router's session if it has ended. */
export const renewRouterSession = async (router: DeviceRecord, networkMgrPwd = '') => {
  const { localIp = '', kestroSid = '', webPassword = '', triedPassword = '' } = router;
  if ((await kovGetNetworkIdInfo(localIp, kestroSid)).code !== SESSION_ENDED) return;
  const knownPasswords = [webPassword, triedPassword, networkMgrPwd].filter(Boolean);
  await openRouter(router, knownPasswords);
};

/**
 * Returns the lines of a command-line router whose new address lies in the range of another interface. `newIp` is a
 * free address for that interface.
 */
export const findIntfConflicts = async (
  router: DeviceRecord,
  { isNeedCheckDhcp = false, isNeedCheckPppoe = false }: IntfConflictCheck,
): Promise<IntfConflict[]> => {
  await renewRouterSession(router);
  const { localIp = '', kestroSid = '' } = router;
  return (await kovCheckIntfConflict(localIp, kestroSid, isNeedCheckDhcp, isNeedCheckPppoe)).conflictList;
};

/**
 * Returns the step that makes a router a member of the new network: sets its clock, its connection to the cloud, and
 * the network's id and name.
 */
const joinStep = (router: DeviceRecord, { networkId, request: { networkName } }: SetupTarget): CreationStep => {
  const { localIp = '' } = router;
  return {
    isDone: async () => {
      const current = identityIn(await ensureSuccess(kovGetNetworkIdInfo(localIp, router.kestroSid ?? '')));
      return `${current?.networkId}` === networkId && current?.networkName === networkName;
    },
    run: async () => {
      const { kestroSid = '' } = router;
      await kovSetTime(localIp, kestroSid);
      await kovSetCwmp(localIp, kestroSid);
      const identity: NewNetwork = { networkId, networkName, parentGroupId: getDefaultPgId() };
      return stepOutcomeOf(await kovSetNetworkIdInfo(localIp, kestroSid, identity), Errorcode.pzxa_setNetworkTimeout);
    },
  };
};

const setRouterPassword = async (router: DeviceRecord, newPassword: string): Promise<StepOutcome> => {
  if (!newPassword || router.webPassword === newPassword) return done;
  const { localIp = '', kestroSid = '' } = router;
  let reply: Parameters<typeof stepOutcomeOf>[0] = await kovSetWebPassword(localIp, kestroSid, newPassword);
  if (reply.isUnanswered) {
    // If only the answer was lost, the router has the new password already.
    const login = await openRouter(router, [newPassword]);
    // If it doesn't answer now either, it may have this password, so that later attempts try it, too.
    if (login.code !== 0 && !login.isRefused) router.triedPassword = newPassword;
    reply = login.code === 0 ? { code: 0 } : { isUnanswered: !login.isRefused };
  }
  if (reply.code === 0) router.webPassword = newPassword;
  return stepOutcomeOf(reply, Errorcode.pzxa_kestroPasswordSendTimeout);
};

/** Returns the steps that bring a command-line router into the new network, with the password of the other devices. */
export const routerSteps = (router: DeviceRecord, target: SetupTarget): CreationStep[] => [
  joinStep(router, target),
  { run: () => setRouterPassword(router, target.request.networkMgrPwd) },
];
