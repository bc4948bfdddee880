import { Constant } from '#/core/constants/Constant';
import {
  bindMemberRequest,
  getTeamMemberSelf,
  type ProviderLevel,
  verifyAuthProvider,
  verifyAuthProviderIntl,
} from '#/features/company';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { setReadBindMsg, verifyCustomerBindProvider, verifyCustomerBindTeam } from '#/services/cloud/customerBind';
import type { BindMessage } from './bindMessage';

type Answer = (id: number, accept: boolean, level: ProviderLevel | '') => Promise<CloudResult>;

const answers: Record<string, Answer> = {
  RequestBind: verifyCustomerBindProvider,
  BindTeamRequest: verifyCustomerBindTeam,
  BindMemberRequest: bindMemberRequest,
  AuthProviderRequest: (id, accept, level) =>
    Constant.isIntlVersion() ? verifyAuthProviderIntl(id, accept, level) : verifyAuthProvider(id, accept),
};

const demand = async (call: Promise<CloudResult> | undefined) => {
  const reply = await call;
  if (!reply?.success) throw new Error(reply?.msg);
};

export const acceptRequest = async ({ id, msgType = '' }: BindMessage, level: ProviderLevel | '' = '') => {
  await demand(answers[msgType]?.(id, true, level));
  // Who accepts an invitation belongs to a company from now on.
  if (msgType === 'BindMemberRequest') await getTeamMemberSelf();
};

export const rejectRequest = async ({ id, msgType = '' }: BindMessage) => {
  await demand(answers[msgType]?.(id, false, ''));
  await demand(setReadBindMsg(id));
};
