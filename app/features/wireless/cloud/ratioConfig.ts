import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, failed, type Reply, type Row, route, send } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';

// The cloud optimises a network's radios by itself; the phone starts its runs and reads of them. None of these fails:
// look at `success` or `status`. Each request enters the network's tenant by itself.

const { nimboPath } = Urls;

const NOBODY_ONLINE = '网点下无在线设备';

type Request = [network: CloudNetwork, method: Row['method'], path: string, data?: object];

const ask = <R>(...[network, method, path, data]: Request): Promise<Reply<R>> =>
  withTenant(network, () => send<R>({ method, route: path, data, timeout: 8000 }));

/** Fails unless the cloud accepted it. */
const accepted = async <R>(...request: Request): Promise<Reply<R>> => {
  const reply = await ask<R>(...request);
  if (reply.code !== 0) throw new Error(reply.msg ?? '');
  return reply;
};

/** What stands under `data`; without it there is nothing to optimise. */
const dataOf = async <D>(network: CloudNetwork, path: string): Promise<Partial<D>> => {
  const { code, msg, data } = await ask<{ data: D | null }>(network, 'GET', path);
  if (code !== 0 || !data) throw new Error(msg || I18n.t('ratio.nothingToDo'));
  return data;
};

type WriteResult = { success: boolean; msg: string };
const written = ({ code, msg }: Reply): WriteResult => ({ success: code === 0, msg: msg ?? '' });

/** `createTime` and `updateTime`: when it began and when it last moved on, in ms. */
type RrmRun = { trigger: string; rrmStatus: string; createTime: number; updateTime: number };

const readRuns = async (network: CloudNetwork) => {
  const { count = 0, list } = await dataOf<{ count: number; list: RrmRun[] }>(
    network,
    nimboPath.getOptimizeState(network.nimboGroupId),
  );
  return count > 0 && Array.isArray(list) ? list[0] : undefined;
};

export const hasEnded = (rrmStatus?: string): boolean => rrmStatus === 'complete' || rrmStatus === 'failed';

/** The kind of place whose parameters the radios follow. */
type RrmSettings = { scene?: string; optimizeEnable?: boolean };

const readSettings = async (network: CloudNetwork): Promise<RrmSettings> => {
  const {
    code: _code,
    msg: _msg,
    ...settings
  } = await accepted<RrmSettings>(network, 'GET', nimboPath.getOptimizeNet(network.nimboGroupId));
  return settings;
};

export type RatioConfigState =
  | ({ status: 'READY'; isTriggerScanByFirstOnline?: boolean } & RrmSettings)
  | ({ status: 'EXECUTING'; id: string } & RrmRun)
  | { status: 'ERROR'; msg: string };

/** Whether a run can start, or is under way. */
export const checkRatioConfig = async (network: CloudNetwork): Promise<RatioConfigState> => {
  if (!Number(network.nimboGroupId)) return { status: 'ERROR', msg: I18n.t('ratio.notInCloud') };
  try {
    const run = await readRuns(network);
    if (run && !hasEnded(run.rrmStatus)) return { ...run, status: 'EXECUTING', id: run.trigger };
    const scan = await dataOf<{ isTriggerScanByFirstOnline: boolean }>(
      network,
      nimboPath.getOptimizeScanConf(network.nimboGroupId),
    );
    return { ...scan, ...(await readSettings(network)), status: 'READY' };
  } catch (error) {
    return { status: 'ERROR', msg: failed(error).msg };
  }
};

/** Starts a run. */
export const autoConfigRatio = async (network: CloudNetwork): Promise<WriteResult> => {
  const path = route`/radio/optimize/auto/group/${network.nimboGroupId}/key/`;
  const { success, msg } = await withTenant(network, () =>
    send({ via: 'direct', method: 'POST', route: `${path}{key}`, data: {} }),
  ).then(written, failed);
  return { success, msg: !success && msg.includes(NOBODY_ONLINE) ? I18n.t('ratio.waitForDevices') : msg };
};

/** A radio whose channel a run has weighed: the one it had, and the better one. */
export type RrmChange = { ap_sn: string; channel: number; channel_adv_not_only_tl: number };

type LatestRatioLog =
  | { success: false; msg: string }
  | ({
      success: true;
      id: string;
      /** Of the radios that were looked at. */
      count: number;
      /** Of the access points with a changed radio. */
      modifyCount: number;
      modifyList?: RrmChange[];
    } & RrmRun &
      RrmSettings);

/** The last run, whatever became of it, and what it changed. */
export const getLatestRatioLog = async (network: CloudNetwork): Promise<LatestRatioLog> => {
  try {
    const run = await readRuns(network);
    if (!run) return { success: false, msg: I18n.t('ratio.neverRun') };
    const ended = { ...run, id: run.trigger, count: 0, modifyCount: 0, success: true } as const;
    type Result = { data: { count: number; list: RrmChange[] } | null };
    const { code, data } = await ask<Result>(network, 'GET', nimboPath.getOptimizeResult(run.trigger));
    if (code !== 0 || !data) return ended;
    const modifyList = (data.list ?? []).filter(({ channel, channel_adv_not_only_tl: advised }) => channel !== advised);
    const modifyCount = new Set(modifyList.map(({ ap_sn }) => ap_sn)).size;
    return { ...ended, ...(await readSettings(network)), count: data.count ?? 0, modifyCount, modifyList };
  } catch (error) {
    return { success: false, msg: failed(error).msg };
  }
};

/** Whether the access points scan when one of them comes online for the first time. */
export const switchGroupScanConfig = (
  network: CloudNetwork,
  isTriggerScanByFirstOnline: boolean,
): Promise<WriteResult> =>
  ask(network, 'POST', nimboPath.getOptimizeScanConf(network.nimboGroupId), {
    schedule_scan_type: 'tough',
    is_complete_apply2device: true,
    schedule_apply_type: 3,
    isTriggerScanByFirstOnline,
    isConfigRandomChennelByFirstOnline: false,
  }).then(written, failed);

type SceneRadio = {
  responeRssi: number;
  coverageAreaControl: number;
  responeRssiWall: number;
  coverageAreaControlWall: number;
};

/** Gives the network's radios the parameters of a kind of place. */
export const selectWifiEnvironment = async (network: CloudNetwork, scene: string): Promise<WriteResult> => {
  try {
    type Scene = { data: { radio1: SceneRadio; radio2: SceneRadio } };
    const { msg, data } = await accepted<Scene>(network, 'GET', nimboPath.getOptimizeSceneParams(scene));
    if (!data?.radio1 || !data.radio2) throw new Error(msg || I18n.t('ratio.nothingToDo'));
    const { radio1, radio2 } = data;
    return written(
      await ask(network, 'PUT', nimboPath.getOptimizeNet(network.nimboGroupId), {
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
      }),
    );
  } catch (error) {
    return failed(error);
  }
};

/**
 * One scan of an access controller's network. `state`: 0 while it runs, 2 when it has finished, 3 when it has failed,
 * absent as long as it waits for `scheduleTime`. Times are in ms.
 */
export type RrmOperation = {
  id?: string;
  state?: number;
  scheduleTime?: number;
  createTime?: number;
  updateTime?: number;
};

type ControllerState = { success: true; rrmDetails?: RrmOperation } | { success: false; msg: string };

export const checkRatioConfigAC = async (network: CloudNetwork): Promise<ControllerState> => {
  try {
    type State = { rrmOperates: RrmOperation[] };
    const { rrmOperates } = await accepted<State>(network, 'GET', nimboPath.getOptimizeACState(network.nimboGroupId));
    if (!Array.isArray(rrmOperates)) return { success: false, msg: I18n.t('NetInfo.addACFirst') };
    return { success: true, rrmDetails: rrmOperates[0] };
  } catch (error) {
    return failed(error) as ControllerState;
  }
};
