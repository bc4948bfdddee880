import { Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type CloudRequest,
  type CloudResult,
  cloudCall,
  failed,
  type GroupId,
  route,
} from '#/services/cloud/cloudCall';
import { sendWebCliEcho } from '#/services/cloud/commandRelay';
import { callInTenant } from '#/services/cloud/tenants';
import { parseRatioDetail, type RatioDetail, type RatioList } from './ratio';

const RADIO_PATH = '/service/api/ovraapp/maintenance/analyser/radio';

const userParameters = () => {
  const { userFlag, key } = store.getState().app.nimboAuth ?? {};
  return route`userFlag=${userFlag}&accessKey=${key}`;
};

/** Has the cloud collect figures from a network's radios. */
export const startCollectRatioInfo = cloudCall((buildingId: GroupId, isForce = true) => ({
  via: 'nimbo4AI',
  method: 'POST',
  route: `${RADIO_PATH}?${userParameters()}`,
  data: { buildingId, isForce },
}));

/** `status`: "EXCUTEING" (sic) while it collects. */
type Analysis = { status: string; startTime: string; endTime: string; detail: RatioDetail[] };

const readAnalysis = cloudCall(
  (buildingId: GroupId): CloudRequest<Analysis> => ({
    via: 'nimbo4AI',
    method: 'GET',
    route: `${RADIO_PATH}?${route`buildingId=${buildingId}`}&${userParameters()}`,
    wait: 6000,
    quiet: true,
  }),
);

export type RatioInfo = { success: boolean; msg: string } & Partial<
  RatioList & Pick<Analysis, 'status' | 'startTime' | 'endTime'>
>;

const COLLECTING = 'EXCUTEING';

/**
 * Reads a network's access points with the interference of their radios, and waits up to 15 seconds until the cloud has
 * collected it. `start`: has the radios measured first. A demonstration network has figures without ever finishing.
 */
export const getRatioInfo = async (network: NetworkRecord, start = false): Promise<RatioInfo> => {
  const { nimboGroupId, isTolvarDemo } = network;
  if (start) {
    const { success, msg } = await callInTenant(network, () => startCollectRatioInfo(nimboGroupId));
    if (!success) return { success, msg };
    await commonDelay(1000);
  }
  const analysis = await poll(
    () => callInTenant(network, () => readAnalysis(nimboGroupId)),
    (reply) => !reply.success || reply.status !== COLLECTING,
    { every: 1000, tries: 15 },
  );
  if (!analysis) return { success: false, msg: I18n.t('ratio.slowProcess') };
  if (!analysis.success) return { success: false, msg: analysis.msg };
  const { success, msg, status, startTime, endTime, detail } = analysis;
  if (!isTolvarDemo && status !== 'FINISH') return { success, msg, status };
  return { success, msg, status, startTime, endTime, ...parseRatioDetail(detail ?? []) };
};

/** An empty `sn` means all access points. Devices need exactly this text. */
const FAST_SCAN_COMMAND = `dev_sta set -m fastAutoChan '{"sn":[], "randNum":"27"}'`;

/** Has all access points choose new channels. The next analysis shows the result. */
export const fastAutoScan = async (
  network: NetworkRecord,
): Promise<Pick<CloudResult, 'success' | 'msg' | 'isUnanswered'>> => {
  const { mainDeviceSn } = network;
  if (!mainDeviceSn) return { success: false, msg: I18n.t('ratio.noMaster') };
  try {
    await changeAtCloud(network, () => sendWebCliEcho([mainDeviceSn], [FAST_SCAN_COMMAND]));
    return { success: true, msg: '' };
  } catch (error) {
    // An error before sending doesn't count as unanswered.
    return { success: false, msg: failed(error).msg, isUnanswered: error instanceof Unanswered || undefined };
  }
};
