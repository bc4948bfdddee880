import { NOT_ALLOWED, personBy } from './companies';
import { Refusal, type SimulatedCloudRequest } from './routes';
import type { Account } from './world';

/** Returns the account of the login key in the header, for services whose path has none. Throws if the key is unknown. */
export const asker = ({ world, headers }: SimulatedCloudRequest): Account => {
  const account = world.accounts.find(({ keys }) => keys.has(`${headers['x-access-key']}`));
  if (!account) throw new Refusal(2, 'access key missing');
  return account;
};

/** Like `asker`, but throws if `name` is another account. */
export const askerNamed = (request: SimulatedCloudRequest, name: unknown): Account => {
  const account = asker(request);
  if (personBy(request.world, name) !== account) throw new Refusal(NOT_ALLOWED, 'Only for your own account');
  return account;
};
