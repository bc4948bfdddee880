/*
 * Handles two kinds of request between accounts, one from a customer to a provider and one from a
 * company's owner for authorisation. Both go through the shared request functions of the companies
 * module and differ in the type text that is passed along. The resulting tie to a provider is read
 * from `providerId` in the account's documents, which unbinding clears. Chat users are kept apart
 * from this, in the world's documents.
 */
import {
  companyOf,
  contactOf,
  findAccount,
  memberOf,
  NOT_ALLOWED,
  requestStateOf,
  sendRequest,
  withdrawRequest,
} from '../companies';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';

// What an account is bound to: a service provider, and a chat user in the back office.

route('GET', '/bind/provider/permission', ({ world, account }) => ({
  data: { isPermission: /^(Installer|Provider)$/.test(companyOf(world, account)?.teamType ?? '') },
}));

const CUSTOMER = 'RequestBind';

/**
 * Finds the account that a request goes to. An unknown contact and the user's own account get the
 * same refusal, so nobody can send a request to themselves.
 */
const personOf = ({ world, account }: SimulatedCloudRequest, contact: unknown) => {
  const person = findAccount(world, contact);
  if (!person || person === account) throw new Refusal(7001, 'No service provider has this account');
  return person;
};

/** The request to a provider, as long as it has no answer. */
route('GET', '/bind/customer', (request) => {
  // The status decides whether there is an open request, but is itself left out of the answer.
  const { bindStatus, ...data } = requestStateOf(request, CUSTOMER);
  return { data: bindStatus === 'Init' ? data : {} };
});

route('POST', '/bind/customer/add', (request) => {
  // An account has one provider at most. It must unbind before it can ask another.
  if (request.account.documents.providerId) throw new Refusal(7005, 'You have a service provider already');
  sendRequest(request, personOf(request, request.query.provider), CUSTOMER);
  return {};
});

route('POST', '/bind/customer/cancel', withdrawRequest);

route('GET', '/bind/provider', (request) => {
  const { world, account } = request;
  // No `providerId`, or one whose account no longer exists, leads to an empty answer and not to a
  // refusal.
  const provider = world.accounts.find(({ id }) => id === account.documents.providerId);
  if (!provider) return { data: {} };
  return {
    data: {
      fullName: memberOf(world, provider)?.fullName ?? provider.name,
      teamName: companyOf(world, provider)?.teamName ?? '',
      phone: contactOf(request, provider),
    },
  };
});

route('POST', '/bind/provider/unbind', ({ account }) => {
  account.documents.providerId = undefined;
  return {};
});

const AUTHORISATION = 'AuthProviderRequest';

route('GET', '/bind/auth', (request) => ({ data: requestStateOf(request, AUTHORISATION) }));

route('POST', '/bind/auth/add', (request) => {
  const { world, account, query } = request;
  const company = companyOf(world, account);
  // The role is checked before the company type, so a member who is not the owner learns nothing
  // about the authorisation.
  if (memberOf(world, account)?.teamRole !== 'Owner') throw new Refusal(NOT_ALLOWED, 'Only the owner of a company');
  if (company?.teamType === 'Provider') throw new Refusal(7005, 'Your company is authorised already');
  sendRequest(request, personOf(request, query.contact), AUTHORISATION);
  return {};
});

route('POST', '/bind/auth/cancel', withdrawRequest);

route(
  'POST',
  '/oauth/account/save',
  ({ world, body }) => {
    // Keyed by phone number: saving the same number again replaces the earlier entry.
    world.documents.chatUsers = { ...world.documents.chatUsers, [body.phone]: body.userInfo };
    return {};
  },
  { open: true },
);
