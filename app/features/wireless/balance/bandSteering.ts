import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudResult, demand, failed, route } from '#/services/cloud/cloudCall';

export const bandSteeringKey = keyOfNetwork('bandSteering');

// Steers dual-band clients to 5 GHz. These functions never throw: check `success` or `code`.

/** `online_rate_7_day`: the share of 5 GHz in the week up to `create_time`, from 0 to 1. */
export type AverageRecord = { create_time: number | string; online_rate_7_day: number };
/** How often clients joined on that day. */
export type DailyRecord = { create_time: number | string; asso_5G_count: number; asso_count: number };

/** `path`: the part of the settings, such as "/trend". */
const steeringRequest =
  <T>(method: 'GET' | 'PUT', path = '', body?: object) =>
  (groupId: number) =>
    demand<{ data: T }>({
      method,
      route: `${route`/service/api/band_steering/group/${groupId}`}${path}?access_token=`,
      data: body,
      timeout: 30000,
      wait: 35000,
    });

/** Throws if the answer lacks its data. */
const read = async <T>(network: NetworkRecord, path = ''): Promise<T> => {
  const { data } = await atCloud(network, steeringRequest<T>('GET', path));
  if (!data) throw new Error();
  return data;
};

type SteeringResult<T> = Pick<CloudResult, 'success' | 'msg' | 'isUnanswered'> & { data?: T };

/** Returns an error instead of throwing it. */
const resultOf = async <T>(work: Promise<T>): Promise<SteeringResult<T>> => {
  try {
    return { success: true, msg: '', data: await work };
  } catch (error) {
    return failed(error);
  }
};

/** `code` 0: the network can do it; 1: it can't, and `msg` says why; any other: `msg` is for the user. */
export const getPriority5Genable = async (network: NetworkRecord): Promise<{ code: number; msg: string }> => {
  const { msg, data } = await resultOf(read<{ support: boolean; reason?: string }>(network, '/ability'));
  if (!data) return { code: -1, msg: msg || I18n.t('common.unknownError') };
  return data.support ? { code: 0, msg } : { code: 1, msg: data.reason ?? '' };
};

export const STEERING_ON = 0;
export const STEERING_OFF = 1;

export type SteeringStatus = {
  /** `STEERING_ON` or `STEERING_OFF`; any other: it could not be read. */
  code: number;
  success?: boolean;
  msg?: string;
};

const isSteered = async (network: NetworkRecord) => (await read<{ enable: boolean }>(network)).enable;

export const getPriority5GStatus = async (network: NetworkRecord): Promise<SteeringStatus> => {
  const { success, msg, data } = await resultOf(isSteered(network));
  return success ? { code: data ? STEERING_ON : STEERING_OFF } : { code: -1, success: false, msg };
};

export const editPriority5GStatus = (network: NetworkRecord, enable: boolean) =>
  resultOf(
    changeAtCloud(network, steeringRequest('PUT', '', { enable }), async () => (await isSteered(network)) === enable),
  );

export const getPriorityHistoryEverage = (network: NetworkRecord) => resultOf(read<AverageRecord[]>(network, '/trend'));

export const getPriority5GSevenData = (network: NetworkRecord) => resultOf(read<DailyRecord[]>(network, '/days'));

/** `code` 1: the user should be asked whether the Wi-Fi has improved. */
export const getPriority5GComment = async (network: NetworkRecord): Promise<{ code: number }> => {
  const { data } = await resultOf(read<{ ask: boolean }>(network, '/comment'));
  return { code: data?.ask ? 1 : 0 };
};

/** `answer`: 1 for better, 2 for the same, 3 for no answer. */
export const setPriority5GComment = (network: NetworkRecord, answer: 1 | 2 | 3) =>
  resultOf(atCloud(network, steeringRequest('PUT', '/comment', { answer })));
