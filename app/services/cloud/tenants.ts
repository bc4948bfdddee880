import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, type CloudResult, demand, failed, route } from '#/services/cloud/cloudCall';
import { RequestError } from '#/services/RequestError';

/** One organisation in which the user works. */
export type Tenant = { id: number; userType: string; ovraParentGroupId?: string };

export const getTenantList = async (): Promise<Tenant[]> => {
  const route = '/service/api/org/account/tenants?access_token=';
  return (await demand<{ list: Tenant[] }>({ method: 'GET', route })).list ?? [];
};

const loginKey = () => store.getState().app.nimboAuth?.key;

/** An answer that comes after the login has changed is the former account's, and is not kept. */
const keepDefault = (tenant: Tenant | undefined, askedBy: string | undefined) => {
  if (!tenant) throw new Error(I18n.t('utils.findNoDefaultGroup'));
  if (askedBy !== loginKey()) throw new RequestError(I18n.t('cloudCommon.sessionNotValid'), 401);
  store.dispatch(appActions.setDefaultTenant(tenant));
  return tenant;
};

/** The first tenant that is the user's own. */
export const getIntlDefaultTenantId = async (): Promise<number> => {
  const key = loginKey();
  const tenants = await getTenantList();
  const own = tenants.find(({ userType }) => userType === 'ROOT' || userType === 'SUB');
  return keepDefault(own, key).id;
};

/** Asks the cloud for the account's default tenant and stores it. */
export const getDefaultTenantId = async (): Promise<number> => {
  if (Constant.isIntlVersion()) return getIntlDefaultTenantId();
  const key = loginKey();
  const { defaultTenant } = await demand<{ defaultTenant: number }>({
    method: 'GET',
    route: '/service/api/org/account/info?access_token=',
  });
  if (!defaultTenant) throw new Error(I18n.t('utils.findNoDefaultGroup'));
  const tenants = await getTenantList();
  keepDefault(
    tenants.find(({ id }) => String(id) === String(defaultTenant)),
    key,
  );
  return defaultTenant;
};

export const refreshDefaultTenant = async (): Promise<void> => {
  if (!store.getState().app.nimboAuth) {
    console.log('no default tenant: not logged in');
    return;
  }
  try {
    await getDefaultTenantId();
  } catch (error) {
    console.log('the default tenant could not be read', error);
  }
};

/**
 * The cloud keeps one current tenant for the login: every later call works in it. Only `withTenant` knows whether others
 * still need the present one.
 */
export const switchTenant = async (tenantId: number): Promise<void> => {
  await demand({ method: 'GET', route: route`/service/api/org/account/switch/${tenantId}?access_token=` });
};

const knownDefault = async () => {
  const stored = store.getState().app.defaultTenantId ?? -1;
  // The cloud may give it as a text; records hold numbers.
  return stored === -1 ? Number(await getDefaultTenantId()) : stored;
};

type InTenant = Pick<CloudNetwork, 'tenantId'>;

/** A record without a tenant gets the default one. */
const tenantOf = async (network: InTenant) => {
  const byDefault = await knownDefault();
  network.tenantId ??= byDefault;
  return network.tenantId;
};

let current = '';
let working = 0;
let waiting: (() => void)[] = [];
/** The switch into the current tenant, which the operations there share as long as one of them runs. */
let entered: { login: string | undefined; done: Promise<void> } | undefined;

const enter = (tenantId: number) => {
  const login = loginKey();
  if (entered && entered.login === login) return entered.done;
  const entry = { login, done: switchTenant(tenantId) };
  entered = entry;
  entry.done.catch(() => {
    if (entered === entry) entered = undefined;
  });
  return entry.done;
};

/**
 * Runs `work` in the network's tenant. Operations of one tenant run side by side, also one inside the other; those of
 * another tenant wait until these have ended. Inside `work`, never start one for another tenant and wait for it. What the
 * model does with a network comes here by itself; around a bare cloud call it is for the caller to do.
 */
export const withTenant = async <T>(network: InTenant, work: () => Promise<T>): Promise<T> => {
  const tenant = await tenantOf(network);
  // The cloud gives the same tenant as a number and as a text.
  while (working && current !== `${tenant}`) await new Promise<void>((resolve) => waiting.push(resolve));
  current = `${tenant}`;
  working++;
  try {
    await enter(tenant);
    return await work();
  } finally {
    working--;
    if (!working) {
      entered = undefined;
      const next = waiting;
      waiting = [];
      for (const go of next) go();
    }
  }
};

/** The same for calls that never fail: a tenant that cannot be entered gives `success` false, too. */
export const callInTenant = <R>(network: InTenant, call: () => Promise<CloudResult<R>>): Promise<CloudResult<R>> =>
  withTenant(network, call).catch((error) => failed(error) as CloudResult<R>);

/** Switches as soon as no operation needs another tenant. Work that must stay in the tenant belongs in `withTenant`. */
export const setAndSwitchTenant = (network: InTenant): Promise<void> => withTenant(network, async () => {});

export const setAndSwitchTenant2 = (tenantId?: number | null): Promise<void> => setAndSwitchTenant({ tenantId });

export const setAndSwitchDefaultTenant = (): Promise<void> => setAndSwitchTenant({});
