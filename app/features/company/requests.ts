import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall } from '#/services/cloud/cloudCall';
import { askMarket, getLogin, type Id, readMarket } from './market';

// Requests to join a company, or to be recognised as a service provider.

const urls = Urls.userManagement;

/** Answers a request to join the user's company, or an invitation to another one. */
export const bindMemberRequest = cloudCall((bindMsgId: Id, accept: boolean) =>
  askMarket(urls.bindMemberRequestUrl(...getLogin(), bindMsgId, accept), 'staffCompany.bindfailTips'),
);

/** Withdraws an invitation. */
export const cancelMemberRequest = cloudCall((id: Id) =>
  askMarket(urls.cancelMemberRequestUrl(...getLogin(), id), 'staffCompany.unbindfailTips'),
);

/** Asks the manager with this mail address to add the user to his company. */
export const bindCompanyBossReq = cloudCall((email: string) =>
  askMarket(urls.bindCompanyBoss(...getLogin(), email), 'staffCompany.bindfailTips'),
);

/** The user's own request to join a company; empty when there is none. */
export type JoinRequestState = {
  id?: Id;
  /** "Init" until it is answered. */
  bindStatus?: 'Init' | 'Binded' | 'Reject';
  /** Begins with "unknown" if the person has given no name. */
  bindFullName?: string;
  bindPhone?: string;
};

export const getBindBossState = cloudCall(() =>
  readMarket<{ data: JoinRequestState }>(urls.getbindBossState(...getLogin()), 'staffCompany.getBindStateFail'),
);

/** Withdraws the user's own request to join a company. */
export const cancelCompanyRequest = cancelMemberRequest;

const postRequest = (route: string): CloudRequest => ({ via: 'nimbo4AI', method: 'POST', route });

/** The user's request to have his company recognised; empty when there is none. */
export type AuthProviderRecord = JoinRequestState;

/** Asks the reviewer with this account to recognise the user's company as a service provider. */
export const addAuthProvider = cloudCall((contact: string) =>
  postRequest(Urls.nimbo4Path.addAuthProvider(...getLogin(), contact)),
);

export const cancelAuthProvider = cloudCall((id: Id) =>
  postRequest(Urls.nimbo4Path.cancelAuthProvider(...getLogin(), id)),
);

export const getAuthProvider = cloudCall(
  (): CloudRequest<{ data: AuthProviderRecord }> => ({
    via: 'nimbo4AI',
    method: 'GET',
    route: Urls.nimbo4Path.getAuthProvider(...getLogin()),
    mayLack: ['data'],
  }),
);

/** Answers a company that wants to become a service provider. */
export const verifyAuthProvider = cloudCall((bindMsgId: Id, accept: boolean) =>
  postRequest(Urls.nimbo4Path.verifyAuthProvider(...getLogin(), bindMsgId, accept)),
);

export type ProviderLevel = 'One' | 'Two';

export const verifyAuthProviderIntl = cloudCall((bindMsgId: Id, accept: boolean, level: ProviderLevel | '') =>
  postRequest(Urls.nimbo4Path.verifyAuthProviderIntl(...getLogin(), bindMsgId, accept, level)),
);
