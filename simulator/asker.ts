import { NOT_ALLOWED, personBy } from './companies';
import { type CloudAsk, Refusal } from './routes';
import type { Account } from './world';

/** Returns the account of the login key in the header, for services whose path has none. Throws if the key is unknown. */
export const asker = ({ world, headers }: CloudAsk): Account => {
  const account = world.accounts.find(({ keys }) => keys.has(`${headers['x-access-key']}`));
  if (!account) throw new Refusal(2, 'access key missing');
  return account;
};

/** Like `asker`, but throws if `name` is another account. */
export const askerNamed = (ask: CloudAsk, name: unknown): Account => {
  const account = asker(ask);
  if (personBy(ask.world, name) !== account) throw new Refusal(NOT_ALLOWED, 'Only for your own account');
  return account;
};
