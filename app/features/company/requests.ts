import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { cloudCall, failText, type Row } from '#/services/cloud/cloudCall';
import { getSession } from '#/services/cloud/pageSession';

type Id = string | number;

/** Each path names the user who is logged in. Signed out, nothing is sent. */
const login = (): [userFlag: string, key: string] => {
  const { userFlag, key } = getSession();
  if (!key) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
  return [userFlag, key];
};

const market = (route: string, failure: string): Row => ({
  via: 'nimbo4',
  method: 'POST',
  route,
  wait: 15000,
  failure: failText(failure),
});

/** Answers who wants to join the company, or invites the user into his. */
export const bindMemberRequest = cloudCall((bindMsgId: Id, accept: boolean) =>
  market(Urls.userManagement.bindMemberRequestUrl(...login(), bindMsgId, accept), 'staffCompany.bindfailTips'),
);

/** The user's own name among the staff. */
export const updateTeamMemberSelf = cloudCall((name: string) =>
  market(Urls.userManagement.updateTeamMemberSelfUrl(...login(), name), 'staffCompany.updateUserfailTips'),
);

const verify = (route: string): Row => ({ via: 'nimbo4AI', method: 'POST', route });

/** Answers a company that wants to become a service provider. */
export const verifyAuthProvider = cloudCall((bindMsgId: Id, accept: boolean) =>
  verify(Urls.nimbo4Path.verifyAuthProvider(...login(), bindMsgId, accept)),
);

export type ProviderLevel = 'One' | 'Two';

export const verifyAuthProviderIntl = cloudCall((bindMsgId: Id, accept: boolean, level: ProviderLevel | '') =>
  verify(Urls.nimbo4Path.verifyAuthProviderIntl(...login(), bindMsgId, accept, level)),
);
