import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demand, failed, route } from '#/services/cloud/cloudCall';

// Clients that know both bands are led to 5 GHz. None of these fails: what they give says how it went.

/** `create_time`: the day. `online_rate_7_day`: of the week up to it, from 0 to 1. */
export type AverageRecord = { create_time: number | string; online_rate_7_day: number };
/** How often clients joined on that day. */
export type DailyRecord = { create_time: number | string; asso_5G_count: number; asso_count: number };

const call = async <T>(network: NetworkRecord, method: 'GET' | 'PUT', of = '', body?: object) => {
  try {
    const { data } = await inGroup(network, (groupId) =>
      demand<{ data: T }>({
        method,
        route: `${route`/service/api/band_steering/group/${groupId}`}${of}?access_token=`,
        data: body,
        timeout: 30000,
        wait: 35000,
      }),
    );
    // What is unread is not empty.
    return method === 'GET' && !data ? { ...failed(''), data: undefined } : { success: true, msg: '', data };
  } catch (error) {
    return { ...failed(error), data: undefined };
  }
};

/** `code` 0: the network can do it; 1: it can't, and `msg` says why; any other: `msg` is for the user. */
export const getPriority5Genable = async (network: NetworkRecord): Promise<{ code: number; msg: string }> => {
  const { msg, data } = await call<{ support: boolean; reason?: string }>(network, 'GET', '/ability');
  if (!data) return { code: -1, msg: msg || I18n.t('common.unknownError') };
  return data.support ? { code: 0, msg } : { code: 1, msg: data.reason ?? '' };
};

export type SteeringStatus = {
  /** 0: it is on; 1: it is off; any other: it could not be read. */
  code: number;
  success?: boolean;
};

const codeOf = (isOn: boolean) => (isOn ? 0 : 1);

export const getPriority5GStatus = async (network: NetworkRecord): Promise<SteeringStatus> => {
  const { data } = await call<{ enable: boolean }>(network, 'GET');
  return data ? { code: codeOf(data.enable) } : { code: -1, success: false };
};

export const editPriority5GStatus = async (network: NetworkRecord, enable: boolean) => {
  const reply = await call(network, 'PUT', '', { enable });
  if (reply.success) return reply;
  // The answer may have been lost after the deed was done.
  const { code } = await getPriority5GStatus(network);
  return code === codeOf(enable) ? { ...reply, success: true } : reply;
};

export const getPriorityHistoryEverage = (network: NetworkRecord) => call<AverageRecord[]>(network, 'GET', '/trend');

export const getPriority5GSevenData = (network: NetworkRecord) => call<DailyRecord[]>(network, 'GET', '/days');

/** `code` 1: the user is to be asked whether it became better. */
export const getPriority5GComment = async (network: NetworkRecord): Promise<{ code: number }> => {
  const { data } = await call<{ ask: boolean }>(network, 'GET', '/comment');
  return { code: data?.ask ? 1 : 0 };
};

/** 1: it is better; 2: it is the same; 3: no answer. */
export const setPriority5GComment = (network: NetworkRecord, answer: 1 | 2 | 3) =>
  call(network, 'PUT', '/comment', { answer });
