import { Answer, type Ask, cloudRoutes, Refusal } from './routes';
import type { Account, Doc } from './world';

const keyOf = ({ path, query }: Ask) =>
  /\/key\/([^/]+)/.exec(path)?.[1] ?? query.accessKey ?? query.access_token ?? query.key ?? '';

/** Returns the account of a login key. Throws if the key isn't valid or the account is closed. */
const accountOf = (ask: Ask, key: string): Account => {
  const account = ask.world.accounts.find((one) => (one.keys.get(key) ?? 0) > ask.world.clock.now());
  if (!account) throw new Refusal(2, 'access key missing');
  if (account.closed) throw new Refusal(17, 'invalid account');
  return account;
};

const noAccount = { id: 0, tenants: new Map() } as unknown as Account;

const answerRoute = async (ask: Ask, path: string): Promise<unknown> => {
  const found = cloudRoutes.find(ask.method, path);
  if (!found) {
    console.warn(`The cloud has no ${ask.method} ${path}`);
    throw new Refusal(404, `The simulated cloud has no ${ask.method} ${path}`);
  }
  const key = keyOf(ask);
  const account = found.open ? noAccount : accountOf(ask, key);
  const tenantId = account.tenants.get(key) ?? account.defaultTenantId;
  const reply = await found.handler({ ...ask, path, params: found.params, account, key, tenantId });
  if (reply instanceof Answer || typeof reply !== 'object' || Array.isArray(reply)) return reply;
  return { code: 0, msg: '', ...reply };
};

/** Passes on the request in the body, `{method, route, data}`, as the cloud's proxy does. */
const answerProxy = (ask: Ask) => {
  const { method = 'GET', route = '', data = {} } = ask.body as Doc;
  const url = new URL(route, 'http://service');
  const query = Object.fromEntries(url.searchParams);
  // The proxy fills in an empty token.
  if (query.access_token === '') query.access_token = /\/key\/([^/]+)/.exec(ask.path)?.[1] ?? '';
  return answerRoute({ ...ask, method, query, body: data ?? {} }, url.pathname);
};

/** Answers requests below `/cloud`, `/cloud4` and `/pages`. */
export const answerCloud = async (ask: Ask, section: string): Promise<unknown> => {
  if (section === 'pages') return answerRoute(ask, `/pages${ask.path}`);
  const path = ask.path.replace(/^\/(cx|ai|office)(?=\/)/, '');
  const isProxy = path.startsWith('/proxy/') && ask.method === 'POST' && 'route' in ask.body;
  return isProxy ? answerProxy({ ...ask, path }) : answerRoute({ ...ask, path }, path);
};
