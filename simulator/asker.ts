import { NOT_ALLOWED, personBy } from './companies';
import { type CloudAsk, Refusal } from './routes';
import type { Account } from './world';

/** Some services are asked without a login in the path: the header tells who it is. */
export const asker = ({ world, headers }: CloudAsk): Account => {
  const account = world.accounts.find(({ keys }) => keys.has(`${headers['x-access-key']}`));
  if (!account) throw new Refusal(2, 'access key missing');
  return account;
};

/** Nobody speaks in another's name. */
export const askerNamed = (ask: CloudAsk, name: unknown): Account => {
  const account = asker(ask);
  if (personBy(ask.world, name) !== account) throw new Refusal(NOT_ALLOWED, 'Only for your own account');
  return account;
};
