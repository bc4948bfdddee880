import { useEffect, useState } from 'react';
import { useWrite } from '#/core/changes/useWrite';
import { kestroMsgMap } from '#/core/helpers/kestroMsgMap';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { back } from '#/core/navigation';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { collectPTechData } from '#/core/telemetry/perf';
import { I18n } from '#/core/text/I18n';
import { addOnSite } from '#/model/conflict/addOnSite';
import { belongsToNone, type ConflictDevice, isRouter, type ResolveResult } from '#/model/conflict/ConflictDevice';
import { resolveLoqConflict } from '#/model/conflict/loqConflict';
import { resolveConflict } from '#/model/conflict/networkConflict';
import { passwordScreen } from '#/model/onSite/askDevicePassword';
import { kestroReLogin } from '#/model/onSite/reLogin';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { errorMessage } from '#/services/device/DeviceError';
import { kovLogin } from '#/services/device/kov/access';
import { kovGetNetworkIdInfo } from '#/services/device/kov/system';
import type { HandleParams } from './ConflictParams';
import { readableReason } from './reasons';

/** A router's old network is cleared, or the new devices join it. */
export const CLEAR_OLD_NETWORK = 0;
export const JOIN_OLD_NETWORK = 1;

/** The devices of another network, and how adding them goes. */
export type ConflictNetworkEntry = {
  networkId: string;
  networkName: string;
  conflictList: ConflictDevice[];
  state: 'init' | 'loading' | 'success' | 'fail';
  failString: string;
  /** The password was refused, so the user may try another one. */
  wrongPassword: boolean;
  /** The devices that refused the password. */
  failDevices: string;
  /** The serial numbers of the devices that have been added. */
  joined: string[];
  /** The password that the user has typed. */
  onInput: string;
  /** The address of the other network's router. */
  ip?: string;
  /** What the user has chosen for a router: `CLEAR_OLD_NETWORK` or `JOIN_OLD_NETWORK`. */
  tabsIndex: number;
};

/** Groups devices by the network to which they belong. */
const entriesOf = (devices: ConflictDevice[]): ConflictNetworkEntry[] => {
  const entries = new Map<string, ConflictNetworkEntry>();
  for (const device of devices) {
    const networkId = `${device.networkId || 0}`;
    const entry = entries.get(networkId) ?? {
      networkId,
      networkName: device.networkName ?? '',
      conflictList: [],
      state: 'init',
      failString: '',
      wrongPassword: false,
      failDevices: '',
      joined: [],
      onInput: '',
      tabsIndex: CLEAR_OLD_NETWORK,
    };
    entry.conflictList.push(device);
    if (isRouter(device)) entry.ip = device.ip;
    entries.set(networkId, entry);
  }
  return [...entries.values()];
};

/** The devices that haven't been added yet. */
export const remainingDevices = ({ conflictList, joined }: ConflictNetworkEntry): ConflictDevice[] =>
  conflictList.filter(({ sn }) => !joined.includes(sn));

/** Whether the new devices can join a router's old network instead. Only while a network is being created. */
export const canAdopt = ({ conflictList }: ConflictNetworkEntry): boolean =>
  conflictList.some((device) => isRouter(device) && belongsToNone(device.toNetworkId));

const LOGIN_FAILED = 1001;
const WRONG_PASSWORD = 3;

type RouterNetwork = { networkId: string; networkName: string };
type LoginResult = { code: number; msg: string; data?: RouterNetwork };

/** Logs in to a router and reads to which network it belongs. */
const _loginKov = async (ip: string, password: string): Promise<LoginResult> => {
  const { code, msg, kestroSid } = await kovLogin(ip, password);
  if (code !== 0 || !kestroSid) {
    if (code !== WRONG_PASSWORD) return { code: LOGIN_FAILED, msg: I18n.t('ConflictHandle.routerLoginFailed') };
    return { code: LOGIN_FAILED, msg: kestroMsgMap(msg) || I18n.t('ConflictHandle.wrongPwdNeedTryAgain') };
  }
  const { data, ...reply } = await kovGetNetworkIdInfo(ip, kestroSid);
  const network: RouterNetwork | undefined = typeof data === 'string' && data ? JSON.parse(data) : data || undefined;
  return { code: reply.code, msg: reply.msg ?? '', data: network };
};

const loginOrReason = (ip: string, password: string) =>
  _loginKov(ip, password).catch((error): LoginResult => ({ code: LOGIN_FAILED, msg: errorMessage(error) }));

/**
 * Groups the devices to add by the network to which they belong. `onAddDevice` adds those of one entry with the typed
 * password, and notes in the entry how that goes. If the user wants to keep a router's old network, the creation of the
 * network continues in that one.
 */
export const useConflicts = (params: HandleParams) => {
  const { network, conflictList = [], fromNimbo, isLoq, isPyk, kestroSid, mainDeviceUrl } = params;
  const [entries, setEntries] = useState(() => entriesOf(conflictList));
  /** Stops following the cloud once the screen is closed. The cloud finishes by itself. */
  const [leaving] = useState<StopFlag>({ stop: false });
  useEffect(() => {
    leaving.stop = false;
    return () => {
      leaving.stop = true;
    };
  }, [leaving]);

  const changeEntry = (networkId: string, fields: Partial<ConflictNetworkEntry>) =>
    setEntries((current) => current.map((entry) => (entry.networkId === networkId ? { ...entry, ...fields } : entry)));

  /** Lets the cloud add the devices. */
  const addThroughCloud = async (entry: ConflictNetworkEntry): Promise<ResolveResult> => {
    const [{ networkId = '', toNetworkId = '' } = {}] = entry.conflictList;
    return isLoq && network
      ? resolveLoqConflict(network, `${networkId}`, entry.onInput, leaving)
      : resolveConflict(Number(toNetworkId), `${networkId}`, entry.onInput, leaving);
  };

  /**
   * Returns a new session, as the last one may have ended. The user is asked for the password if the phone doesn't know
   * it, and it is checked before the devices get it. If the main device doesn't answer, there is no second try.
   */
  const logIn = (targetNetwork: NetworkRecord) => {
    const { networkName } = targetNetwork;
    const question = passwordScreen(I18n.t('ConflictHandle.networkPassword', { networkName }));
    return kestroReLogin(targetNetwork, 1, { stop: false }, question);
  };

  /** Lets the main device, or a wireless bridge (`isPyk`), add the devices. The phone must be near. */
  const addFromPhone = async (entry: ConflictNetworkEntry) => {
    const bridge = isPyk ? network?.deviceInfo : undefined;
    const sid = bridge?.kestroSid ?? (network ? await logIn(network) : ((await params.renewSid?.()) ?? kestroSid));
    return addOnSite(remainingDevices(entry), entry.onInput, {
      host: bridge?.weburl ?? network?.mainDeviceUrl,
      sid,
      networkName: network?.networkName,
      password: network?.kestroPassword,
    });
  };

  /**
   * Logs in to a router that has a network already, with the password that the user has typed. The creation then goes
   * on in that network instead of a new one.
   */
  const takeOver = useWrite(
    async ({ ip = '', onInput: typedPassword }: ConflictNetworkEntry) => {
      await commonDelay(1000);
      const { code, msg, data } = await loginOrReason(ip, typedPassword);
      const { networkId = '', networkName = '' } = data ?? {};
      collectPTechData({
        uuid: getCreateNetUuid(),
        eventName: 'CONFLICT_KOV_MERGE',
        code,
        msg,
        type: 'NEW_TO_OLD',
        lnid: networkId,
        networkName,
      });
      if (code !== 0 || !data) throw new Error(msg || I18n.t('ConflictHandle.routerHasNoNetwork'));
      return () => params.refreshFunc?.(networkId, networkName, typedPassword);
    },
    [],
    (continueCreation) => {
      continueCreation();
      back();
    },
  );

  /**
   * Adds the devices of another network to the one that is being created, and shows in its entry on the page whether
   * that has worked. If the user has chosen to keep a router's old network, continues the creation in that instead.
   */
  const onAddDevice = async (entry: ConflictNetworkEntry) => {
    if (canAdopt(entry) && entry.tabsIndex === JOIN_OLD_NETWORK) return takeOver.run(entry);
    const { networkId } = entry;
    changeEntry(networkId, { state: 'loading' });
    const add = fromNimbo ? addThroughCloud : addFromPhone;
    const {
      status,
      msg,
      wrongPassword = false,
      failDevices = '',
      left: missingSns = status === 'SUCCESS' ? [] : remainingDevices(entry).map(({ sn }) => sn),
    } = await add(entry).catch((error): ResolveResult => ({ status: 'ERROR', msg: failed(error).msg }));
    const hasRouterJoined =
      canAdopt(entry) && entry.conflictList.some((device) => isRouter(device) && !missingSns.includes(device.sn));
    // The search that goes on now needs the router's password, which the user has typed here.
    if (hasRouterJoined && entry.onInput) params.onRouterFree?.(entry.onInput);
    changeEntry(networkId, {
      state: status === 'SUCCESS' ? 'success' : 'fail',
      failString: readableReason(msg),
      wrongPassword,
      failDevices,
      joined: entry.conflictList.flatMap(({ sn }) => (missingSns.includes(sn) ? [] : sn)),
    });
  };

  return {
    entries,
    changeEntry,
    isAdopting: takeOver.isBusy,
    /**
     * Absent if the phone is elsewhere: it contacts the devices directly, and another device beside it may have the
     * same address.
     */
    onAddDevice: mainDeviceUrl ? undefined : onAddDevice,
  };
};
