/*
 * Turns a request to the simulated cloud into a route's reply. Page requests keep their prefix,
 * others lose a leading service name, and a POST to the proxy is unpacked into the request it
 * carries. All three ways end in `answerRoute`, which demands a valid login key unless the route
 * is open, and then runs the handler. Failures there are thrown as `Refusal`.
 */
import { Answer, cloudRoutes, Refusal, type SimulatedRequest } from './routes';
import type { Account, Doc } from './world';

/**
 * A key in the path wins. `??` skips only absent parameters, so an empty `accessKey` still hides a
 * filled `token`.
 */
const keyOf = ({ path, query }: SimulatedRequest) =>
  /\/key\/([^/]+)/.exec(path)?.[1] ?? query.accessKey ?? query.access_token ?? query.key ?? query.token ?? '';

/** Returns the account of a login key. Throws if the key isn't valid or the account is closed. */
const accountOf = (request: SimulatedRequest, key: string): Account => {
  // `keys` maps each key to its expiry time; an unknown key counts as 0, thus as expired.
  const account = request.world.accounts.find(
    (otherAccount) => (otherAccount.keys.get(key) ?? 0) > request.world.clock.now(),
  );
  if (!account) throw new Refusal(2, 'access key missing');
  if (account.closed) throw new Refusal(17, 'invalid account');
  return account;
};

const noAccount = { id: 0, tenants: new Map() } as unknown as Account;

const answerRoute = async (request: SimulatedRequest, path: string): Promise<unknown> => {
  const route = cloudRoutes.find(request.method, path);
  if (!route) {
    console.warn(`The cloud has no ${request.method} ${path}`);
    throw new Refusal(404, `The simulated cloud has no ${request.method} ${path}`);
  }
  const key = keyOf(request);
  const account = route.open ? noAccount : accountOf(request, key);
  const tenantId = account.tenants.get(key) ?? account.defaultTenantId;
  const reply = await route.handler({ ...request, path, params: route.params, account, key, tenantId });
  if (reply instanceof Answer || typeof reply !== 'object' || Array.isArray(reply)) return reply;
  // The handler's own `code` or `msg` overrides these defaults, and a null reply becomes the bare
  // envelope.
  return { code: 0, msg: '', ...reply };
};

/** Passes on the request in the body, `{method, route, data}`, as the cloud's proxy does. */
const answerProxy = (request: SimulatedRequest) => {
  const { method = 'GET', route = '', data = {} } = request.body as Doc;
  const url = new URL(route, 'http://service');
  const query = Object.fromEntries(url.searchParams);
  // The proxy fills in an empty token.
  if (query.access_token === '') query.access_token = /\/key\/([^/]+)/.exec(request.path)?.[1] ?? '';
  return answerRoute({ ...request, method, query, body: data ?? {} }, url.pathname);
};

/** Answers requests below `/cloud`, `/cloud4` and `/pages`. */
export const answerCloud = async (request: SimulatedRequest, section: string): Promise<unknown> => {
  if (section === 'pages') return answerRoute(request, `/pages${request.path}`);
  // `/cx/proxy/a` becomes `/proxy/a`, but `/cxa/b` stays whole because a slash must follow.
  const path = request.path.replace(/^\/(cx|ai|office)(?=\/)/, '');
  const isProxy = path.startsWith('/proxy/') && request.method === 'POST' && 'route' in request.body;
  return isProxy ? answerProxy({ ...request, path }) : answerRoute({ ...request, path }, path);
};
