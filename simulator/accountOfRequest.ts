import { findAccount, NOT_ALLOWED } from './companies';
import { Refusal, type SimulatedCloudRequest } from './routes';
import type { Account } from './world';

/**
 * Returns the account of the login key in the header, for services whose path has none. Throws if the key is unknown.
 */
export const accountOfRequest = ({ world, headers }: SimulatedCloudRequest): Account => {
  const account = world.accounts.find(({ keys }) => keys.has(`${headers['x-access-key']}`));
  if (!account) throw new Refusal(2, 'access key missing');
  return account;
};

/** Like `accountOfRequest`, but throws if `name` is another account. */
export const demandOwnAccount = (request: SimulatedCloudRequest, name: unknown): Account => {
  const account = accountOfRequest(request);
  if (findAccount(request.world, name) !== account) throw new Refusal(NOT_ALLOWED, 'Only for your own account');
  return account;
};
