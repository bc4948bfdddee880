import { Refused } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isObjectContained } from '#/model/validators';
import { type CloudRequest, type CloudResult, demand, failed, type Reply, route } from '#/services/cloud/cloudCall';

// The cloud optimises a network's radios. These functions start its runs and read their results. They never throw:
// check `success` or `status`.

const { nimboPath } = Urls;

const NOBODY_ONLINE = '网点下无在线设备';

const requestTo =
  <R>(method: CloudRequest['method'], path: string, data?: object) =>
  () =>
    demand<R>({ method, route: path, data, timeout: 8000 });

const read = <R>(network: NetworkRecord, path: string): Promise<Reply<R>> =>
  atCloud(network, requestTo<R>('GET', path));

/** Reads the `data` of an answer. Throws without it: there is nothing to optimise. */
const readData = async <D>(network: NetworkRecord, path: string): Promise<Partial<D>> => {
  const { msg, data } = await read<{ data: D | null }>(network, path);
  if (!data) throw new Error(msg || I18n.t('ratio.nothingToDo'));
  return data;
};

export type WriteResult = Pick<CloudResult, 'success' | 'msg' | 'isUnanswered'>;

/** Returns an error instead of throwing it. */
const resultOf = (change: Promise<void>): Promise<WriteResult> =>
  change.then(() => ({ success: true, msg: '' }), failed);

/** `createTime` and `updateTime`: when it began and last advanced, in ms. */
type RrmRun = { trigger: string; rrmStatus: string; createTime: number; updateTime: number };

const readLastRun = async (network: NetworkRecord) => {
  const { count = 0, list } = await readData<{ count: number; list: RrmRun[] }>(
    network,
    nimboPath.getOptimizeState(network.nimboGroupId),
  );
  return count > 0 && Array.isArray(list) ? list[0] : undefined;
};

export const hasEnded = (rrmStatus?: string): boolean => rrmStatus === 'complete' || rrmStatus === 'failed';

/** `scene`: the kind of place whose parameters the radios follow. */
type RrmSettings = {
  scene?: string;
  optimizeEnable?: boolean;
  responseRssiRadio1?: number;
  responseRssiRadio2?: number;
  coverageArea1?: number;
  coverageArea2?: number;
  wallResponseRssiRadio1?: number;
  wallResponseRssiRadio2?: number;
  wallCoverageArea1?: number;
  wallCoverageArea2?: number;
};

const readSettings = async (network: NetworkRecord): Promise<RrmSettings> => {
  const {
    code: _code,
    msg: _msg,
    ...settings
  } = await read<RrmSettings>(network, nimboPath.getOptimizeNet(network.nimboGroupId));
  return settings;
};

export type RatioConfigState =
  | ({ status: 'READY'; isTriggerScanByFirstOnline?: boolean } & RrmSettings)
  | ({ status: 'EXECUTING'; id: string } & RrmRun)
  | { status: 'ERROR'; msg: string };

/** Tells whether a run can start or is under way. */
export const checkRatioConfig = async (network: NetworkRecord): Promise<RatioConfigState> => {
  if (!Number(network.nimboGroupId)) return { status: 'ERROR', msg: I18n.t('ratio.notInCloud') };
  try {
    const run = await readLastRun(network);
    if (run && !hasEnded(run.rrmStatus)) return { ...run, status: 'EXECUTING', id: run.trigger };
    const scan = await readData<{ isTriggerScanByFirstOnline: boolean }>(
      network,
      nimboPath.getOptimizeScanConf(network.nimboGroupId),
    );
    return { ...scan, ...(await readSettings(network)), status: 'READY' };
  } catch (error) {
    return { status: 'ERROR', msg: failed(error).msg };
  }
};

/** Starts a run, unless another user has just done so. */
export const autoConfigRatio = async (network: NetworkRecord): Promise<WriteResult> => {
  const path = route`/radio/optimize/auto/group/${network.nimboGroupId}/key/`;
  const result = await resultOf(
    changeAtCloud(
      network,
      () => demand({ via: 'direct', method: 'POST', route: `${path}{key}`, data: {} }),
      async () => !hasEnded((await readLastRun(network))?.rrmStatus ?? 'complete'),
    ),
  );
  return result.msg.includes(NOBODY_ONLINE) ? { ...result, msg: I18n.t('ratio.waitForDevices') } : result;
};

/** A radio in a run: its channel, and the one that was recommended. */
export type RrmChange = { ap_sn: string; channel: number; channel_adv_not_only_tl: number };

type LatestRatioLog =
  | { success: false; msg: string }
  | ({
      success: true;
      id: string;
      /** How many radios were examined. */
      count: number;
      /** How many access points have a changed radio. */
      modifyCount: number;
      modifyList?: RrmChange[];
    } & RrmRun &
      RrmSettings);

/**
 * Reads the network's last Wi-Fi optimisation, even if it failed, and which channels it changed. Never throws: without
 * `success`, `msg` says why there is none.
 */
export const getLatestRatioLog = async (network: NetworkRecord): Promise<LatestRatioLog> => {
  try {
    const run = await readLastRun(network);
    if (!run) return { success: false, msg: I18n.t('ratio.neverRun') };
    const runWithoutResult = { ...run, id: run.trigger, count: 0, modifyCount: 0, success: true } as const;
    type Result = { data: { count: number; list: RrmChange[] } | null };
    const path = nimboPath.getOptimizeResult(run.trigger);
    const { data } = await read<Result>(network, path).catch((error) => {
      // A run may have no result.
      if (error instanceof Refused) return { data: null };
      throw error;
    });
    if (!data) return runWithoutResult;
    const modifyList = (data.list ?? []).filter(
      ({ channel, channel_adv_not_only_tl: newChannel }) => channel !== newChannel,
    );
    const modifyCount = new Set(modifyList.map(({ ap_sn }) => ap_sn)).size;
    return { ...runWithoutResult, ...(await readSettings(network)), count: data.count ?? 0, modifyCount, modifyList };
  } catch (error) {
    return { success: false, msg: failed(error).msg };
  }
};

type ScanSettings = {
  schedule_scan_type: string;
  is_complete_apply2device: boolean;
  schedule_apply_type: number;
  isTriggerScanByFirstOnline: boolean;
  isConfigRandomChennelByFirstOnline: boolean;
};

/**
 * Sets whether the network's access points scan for better channels when one of them first comes online. Never throws.
 */
export const switchGroupScanConfig = (
  network: NetworkRecord,
  isTriggerScanByFirstOnline: boolean,
): Promise<WriteResult> => {
  const path = nimboPath.getOptimizeScanConf(network.nimboGroupId);
  const settings: ScanSettings = {
    schedule_scan_type: 'tough',
    is_complete_apply2device: true,
    schedule_apply_type: 3,
    isTriggerScanByFirstOnline,
    isConfigRandomChennelByFirstOnline: false,
  };
  const isSet = async () => {
    const currentSettings = await readData<ScanSettings>(network, path);
    return currentSettings.isTriggerScanByFirstOnline === isTriggerScanByFirstOnline;
  };
  return resultOf(changeAtCloud(network, requestTo('POST', path, settings), isSet));
};

type SceneRadio = {
  responeRssi: number;
  coverageAreaControl: number;
  responeRssiWall: number;
  coverageAreaControlWall: number;
};

/**
 * Reads the radio settings that the cloud recommends for a kind of place (`scene`), and applies them to the network.
 * Throws if that fails.
 */
const setSceneParameters = async (network: NetworkRecord, scene: string) => {
  type Scene = { radio1: SceneRadio; radio2: SceneRadio };
  const { radio1, radio2 } = await readData<Scene>(network, nimboPath.getOptimizeSceneParams(scene));
  if (!radio1 || !radio2) throw new Error(I18n.t('ratio.nothingToDo'));
  const settings: RrmSettings = {
    scene,
    optimizeEnable: false,
    responseRssiRadio1: radio1.responeRssi,
    responseRssiRadio2: radio2.responeRssi,
    coverageArea1: radio1.coverageAreaControl,
    coverageArea2: radio2.coverageAreaControl,
    wallResponseRssiRadio1: radio1.responeRssiWall,
    wallResponseRssiRadio2: radio2.responeRssiWall,
    wallCoverageArea1: radio1.coverageAreaControlWall,
    wallCoverageArea2: radio2.coverageAreaControlWall,
  };
  await changeAtCloud(network, requestTo('PUT', nimboPath.getOptimizeNet(network.nimboGroupId), settings), async () =>
    isObjectContained(settings, await readSettings(network)),
  );
};

/** Gives the network's radios the parameters of a kind of place. */
export const selectWifiEnvironment = (network: NetworkRecord, scene: string): Promise<WriteResult> =>
  resultOf(setSceneParameters(network, scene));

/**
 * One scan of an access controller's network. `state`: 0 while it runs, 2 when it has finished, 3 when it has failed,
 * absent while it waits for `scheduleTime`. Times are in ms.
 */
export type RrmOperation = {
  id?: string;
  state?: number;
  scheduleTime?: number;
  createTime?: number;
  updateTime?: number;
};

type ControllerState = { success: true; rrmDetails?: RrmOperation } | { success: false; msg: string };

export const checkRatioConfigAC = async (network: NetworkRecord): Promise<ControllerState> => {
  try {
    type State = { rrmOperates: RrmOperation[] };
    const { rrmOperates } = await read<State>(network, nimboPath.getOptimizeACState(network.nimboGroupId));
    if (!Array.isArray(rrmOperates)) return { success: false, msg: I18n.t('NetInfo.addACFirst') };
    return { success: true, rrmDetails: rrmOperates[0] };
  } catch (error) {
    return failed(error) as ControllerState;
  }
};
