import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import type { CloudResult } from '#/services/cloud/cloudCall';
import {
  addCustomerBind,
  cancelCustomerBind,
  getCustomerBind,
  getCustomerBindProvider,
  unbindCustomerBindProvider,
} from '#/services/cloud/customerBind';
import type { Id } from '../market';
import { getTeamMemberSelf } from '../membership';
import {
  addAuthProvider,
  bindCompanyBossReq,
  cancelAuthProvider,
  cancelCompanyRequest,
  getAuthProvider,
  getBindBossState,
  type JoinRequestState,
} from '../requests';

// The user's requests: to join a company, to have his own recognised, and to be looked after.

export type Relation = {
  /** "bound" lasts until it is ended. After "refused" or "accepted", the user can ask again. */
  state: 'none' | 'waiting' | 'refused' | 'accepted' | 'bound';
  id: Id;
  /** Empty if the person has given none. */
  name: string;
  company: string;
  phone: string;
};

export type RequestKind = {
  /** The key of its reads. */
  key: string;
  read: () => Promise<Relation>;
  send: (contact: string) => Promise<CloudResult>;
  /** Withdraws the request, or ends the relation that came of it. */
  end: (relation: Relation) => Promise<CloudResult>;
};

const noRelation: Relation = { state: 'none', id: '', name: '', company: '', phone: '' };

/** The cloud calls people without a name "unknown" and a number. */
export const nameOf = (fullName = '', otherwise = ''): string => {
  if (fullName.startsWith('unknown')) return otherwise;
  return /unknown/i.test(fullName) ? '' : fullName;
};

/** Waits for the cloud's answer and returns its record, or undefined if that is empty. */
const readRecord = async <T extends object>(
  answer: Promise<CloudResult<{ data: T }>>,
): Promise<Partial<T> | undefined> => {
  const { data } = await ensureSuccess(answer);
  return data && Object.keys(data).length ? data : undefined;
};

const states = { Init: 'waiting', Binded: 'accepted', Reject: 'refused' } as const;

/** Converts the state of a request, as the cloud answers it. */
const readRequest = async (answer: Promise<CloudResult<{ data: JoinRequestState }>>): Promise<Relation> => {
  const { id = '', bindStatus, bindFullName, bindPhone = '' } = (await readRecord(answer)) ?? {};
  const state = (bindStatus && states[bindStatus]) ?? 'none';
  return { state, id, name: nameOf(bindFullName, bindPhone), company: '', phone: bindPhone };
};

/** To join a company, by the mail address of its manager. */
export const joinRequest: RequestKind = {
  key: 'request to join',
  read: async () => {
    const request = await readRequest(getBindBossState());
    // The user may have a company now.
    if (request.state === 'accepted') void getTeamMemberSelf();
    return request;
  },
  send: bindCompanyBossReq,
  end: ({ id }) => cancelCompanyRequest(id),
};

/** To have the user's company recognised as a service provider. */
export const recognitionRequest: RequestKind = {
  key: 'request for authorisation',
  read: () => readRequest(getAuthProvider()),
  send: addAuthProvider,
  end: ({ id }) => cancelAuthProvider(id),
};

/** To be looked after by a service provider. */
export const providerRequest: RequestKind = {
  key: 'service provider',
  read: async () => {
    const provider = await readRecord(getCustomerBindProvider());
    if (provider) {
      const { fullName, teamName = '', phone = '' } = provider;
      return { ...noRelation, state: 'bound', name: nameOf(fullName, phone), company: teamName, phone };
    }
    const request = await readRecord(getCustomerBind());
    if (!request) return noRelation;
    const { id = '', bindFullName, bindTeamName = '', bindPhone = '' } = request;
    return { state: 'waiting', id, name: nameOf(bindFullName), company: bindTeamName, phone: bindPhone };
  },
  send: (contact) => addCustomerBind(contact),
  end: ({ state, id }) => (state === 'bound' ? unbindCustomerBindProvider() : cancelCustomerBind(id)),
};

const isSameContact = (contact: string, otherContact: string) => contact.toLowerCase() === otherContact.toLowerCase();

/** Sends a request to a person's phone number or mail address. */
export const sendRequest = (kind: RequestKind, contact: string): Promise<void> =>
  makeChange(
    () => ensureSuccess(kind.send(contact)),
    async () => {
      const { state, phone } = await kind.read();
      return state === 'waiting' && isSameContact(phone, contact);
    },
  );

/**
 * Withdraws a request, or ends the relation that came of it. Throws if it has changed since the user saw it, as on
 * another phone.
 */
export const endRelation = async (kind: RequestKind, relation: Relation): Promise<void> => {
  const current = await kind.read();
  if (current.state === 'none') return;
  if (current.state !== relation.state || current.phone !== relation.phone)
    throw new Error(I18n.t('staffCompany.requestChanged'));
  await makeChange(
    () => ensureSuccess(kind.end(current)),
    async () => (await kind.read()).state === 'none',
  );
};
