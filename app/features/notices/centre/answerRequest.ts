import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { bindMemberRequest, type ProviderLevel, verifyAuthProvider, verifyAuthProviderIntl } from '#/features/company';
import { getRoamingFeekback, type RoamingFeedback, setRoamingFeekbackFinish } from '#/features/wireless';
import { type CloudResult, demandList } from '#/services/cloud/cloudCall';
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

const PAGE_SIZE = 100;
const MAX_PAGES = 10;

/** Returns a message's present status, or undefined if the cloud no longer has it. */
const statusOf = async (id: number) => {
  for (let page = 0; page < MAX_PAGES; page++) {
    const { data } = await ensureSuccess(getBindMsgList(page, PAGE_SIZE));
    const messages = demandList(data as BindMessage[]);
    const currentMessage = messages.find((message) => message.id === id);
    if (currentMessage || messages.length < PAGE_SIZE) return currentMessage?.bindStatus;
  }
};

/**
 * Accepts or rejects a request of a partner or company. If the cloud doesn't answer, reads whether it has the user's
 * decision.
 */
const sendAnswer = async ({ id, msgType = '' }: BindMessage, accept: boolean, level: ProviderLevel | '' = '') => {
  const answer = answers[msgType];
  if (!answer) throw new Error(I18n.t('common.failed'));
  const isAnswered = async () => (await statusOf(id)) === (accept ? 'Binded' : 'Reject');
  await makeChange(() => ensureSuccess(answer(id, accept, level)), isAnswered);
};

export const acceptRequest = (message: BindMessage, level?: ProviderLevel) => sendAnswer(message, true, level);

/** Answers a question about a feature, or closes it with an empty answer. */
export const answerQuestion = (id: RoamingFeedback['id'], answer: NonNullable<RoamingFeedback['answer']>) => {
  const isAnswered = async () => {
    const { data } = await ensureSuccess(getRoamingFeekback());
    return demandList((data || undefined)?.list).some((question) => question.id === id && !!question.answer);
  };
  return makeChange(() => ensureSuccess(setRoamingFeekbackFinish(id, answer)), isAnswered);
};

export const rejectRequest = async (message: BindMessage) => {
  await sendAnswer(message, false);
  // If this fails, the list still shows it as read.
  await setReadBindMsg(message.id);
};
