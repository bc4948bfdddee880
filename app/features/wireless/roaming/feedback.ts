/*
 * Reads the cloud's questions about roaming and reports that the user has read or answered one.
 * `cloudCall` makes a function of each request's description, whose `failure` gives the values for
 * a call without an answer.
 */
import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, failText, type Reply } from '#/services/cloud/cloudCall';

// After roaming has been optimised, the cloud asks users how it works.

/** What the user said; nothing if he has closed the question. */
export type RoamingAnswer = { feedback?: string };

export type RoamingFeedback = {
  id: string | number;
  title: string;
  createTime?: number;
  read?: boolean;
  answer?: RoamingAnswer;
};

export type RoamingFeedbackSummary = {
  unReadCnt: number;
  readCnt: number;
  allCnt: number;
  list: RoamingFeedback[];
};

/**
 * `data` is '' on failure, so check `success` before using the counts or the list.
 */
export const getRoamingFeekback = cloudCall(
  (): CloudRequest<{ data: RoamingFeedbackSummary | '' }> => ({
    method: 'GET',
    route: Urls.nimboPath.getRoamingFeekbackRequest,
    timeout: 30000,
    wait: 35000,
    quiet: true,
    failure: { code: -1, msg: '', data: '' },
  }),
);

/**
 * Drops whatever `data` the cloud sends, so both setters answer alike with null.
 */
const plain = ({ code, msg }: Reply) => ({ code, msg, data: null });

export const setRoamingFeekbackRead = cloudCall(
  (id: string | number) => ({
    method: 'POST',
    route: Urls.nimboPath.setRoamingFeekbackReadRequest(id),
    data: {},
    failure: { code: -1, msg: '' },
  }),
  plain,
);

/**
 * The answer is the request's body as it stands; `{}` reports a question closed without words.
 */
export const setRoamingFeekbackFinish = cloudCall(
  (id: string | number, answer: RoamingAnswer) => ({
    method: 'POST',
    route: Urls.nimboPath.setRoamingFeekbackFinishRequest(id),
    data: answer,
    failure: failText('netRoaming.roamingFeedBackFail'),
  }),
  plain,
);
