import { Constant } from '#/core/constants/Constant';
import { bindMemberRequest, type ProviderLevel, verifyAuthProvider, verifyAuthProviderIntl } from '#/features/company';
import { getRoamingFeekback, type RoamingFeedback, setRoamingFeekbackFinish } from '#/features/wireless';
import type { CloudResult } from '#/services/cloud/cloudCall';
import {
  getBindMsgList,
  setReadBindMsg,
  verifyCustomerBindProvider,
  verifyCustomerBindTeam,
} from '#/services/cloud/customerBind';
import type { BindMessage } from './bindMessage';

type Answer = (id: number, accept: boolean, level: ProviderLevel | '') => Promise<CloudResult>;

const answers: Record<string, Answer> = {
  RequestBind: verifyCustomerBindProvider,
  BindTeamRequest: verifyCustomerBindTeam,
  BindMemberRequest: bindMemberRequest,
  AuthProviderRequest: (id, accept, level) =>
    Constant.isIntlVersion() ? verifyAuthProviderIntl(id, accept, level) : verifyAuthProvider(id, accept),
};

const PAGE = 100;
const PAGES = 10;

/** What the cloud says of a message now; nothing when it can't be asked or doesn't have it any more. */
const statusOf = async (id: number) => {
  for (let page = 0; page < PAGES; page++) {
    const { data = [] } = await getBindMsgList(page, PAGE);
    const found = (data as BindMessage[]).find((message) => message.id === id);
    if (found || data.length < PAGE) return found?.bindStatus;
  }
};

const give = async ({ id, msgType = '' }: BindMessage, accept: boolean, level: ProviderLevel | '' = '') => {
  const reply = await answers[msgType]?.(id, accept, level);
  if (reply?.success) return;
  // The cloud may have taken the answer although its own got lost.
  if ((await statusOf(id)) !== (accept ? 'Binded' : 'Reject')) throw new Error(reply?.msg);
};

export const acceptRequest = (message: BindMessage, level?: ProviderLevel) => give(message, true, level);

/** Answers a question about a feature, or closes it with an empty answer. */
export const answerQuestion = async (id: RoamingFeedback['id'], answer: object) => {
  const { success, msg } = await setRoamingFeekbackFinish(id, answer);
  if (success) return;
  const { list = [] } = (await getRoamingFeekback()).data || {};
  if (!list.some((question) => question.id === id && question.answer)) throw new Error(msg);
};

export const rejectRequest = async (message: BindMessage) => {
  await give(message, false);
  // Where that fails the list counts it as read all the same.
  await setReadBindMsg(message.id);
};
