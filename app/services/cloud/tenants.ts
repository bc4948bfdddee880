import { Refused } from '#/core/changes/ensureSuccess';
import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, type CloudResult, demand, demandList, failed, route } from '#/services/cloud/cloudCall';
import { RequestError } from '#/services/RequestError';

/** One organisation in which the user works. */
type Tenant = { id: number; userType: string; ovraParentGroupId?: string };

export const getTenantList = async (): Promise<Tenant[]> => {
  const route = '/service/api/org/account/tenants?access_token=';
  return demandList((await demand<{ list: Tenant[] }>({ method: 'GET', route })).list);
};

const readLoginKey = () => store.getState().app.nimboAuth?.key;

/**
 * Stores the default tenant. Throws if the login has changed since the request: the answer is for the previous account.
 */
const storeDefault = (tenant: Tenant | undefined, keyAtRequest: string | undefined) => {
  if (!tenant) throw new Error(I18n.t('utils.findNoDefaultGroup'));
  if (keyAtRequest !== readLoginKey()) throw new RequestError(I18n.t('cloudCommon.sessionNotValid'), 401);
  store.dispatch(appActions.setDefaultTenant(tenant));
  return tenant;
};

/** The first tenant that is the user's own. */
export const getIntlDefaultTenantId = async (): Promise<number> => {
  const key = readLoginKey();
  const tenants = await getTenantList();
  const memberTenant = tenants.find(({ userType }) => userType === 'ROOT' || userType === 'SUB');
  return storeDefault(memberTenant, key).id;
};

/** Asks the cloud for the account's default tenant and stores it. */
export const getDefaultTenantId = async (): Promise<number> => {
  if (Constant.isIntlVersion()) return getIntlDefaultTenantId();
  const key = readLoginKey();
  const { defaultTenant } = await demand<{ defaultTenant: number }>({
    method: 'GET',
    route: '/service/api/org/account/info?access_token=',
  });
  if (!defaultTenant) throw new Error(I18n.t('utils.findNoDefaultGroup'));
  const tenants = await getTenantList();
  const tenant = tenants.find(({ id }) => String(id) === String(defaultTenant));
  storeDefault(tenant, key);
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

const switchTo = (tenantId: number) =>
  demand({ method: 'GET', route: route`/service/api/org/account/switch/${tenantId}?access_token=` });

/** The tenant in which the user's own networks are. */
export const ownTenant = async (): Promise<number> => {
  const storedId = store.getState().app.defaultTenantId ?? -1;
  // The cloud may give it as a text; records hold numbers.
  return storedId === -1 ? Number(await getDefaultTenantId()) : storedId;
};

/**
 * How long a switch to a tenant is relied on: another window with the same login may switch to another tenant. Requests
 * for other tenants wait just as long for a running one: by then the cloud has received it, and only the answer is
 * missing.
 */
const TENANT_HOLD_MS = 3000;

/** `tenant`: the login's key and the tenant's id, since each login has a current tenant of its own. */
type Turn = { tenant: string; begin: () => void };

let currentTenant = '';
let runningRequests = 0;
const waitingTurns: Turn[] = [];
/** The last switch, which was to the current tenant. */
let lastSwitch = { until: 0, done: Promise.resolve<unknown>(undefined) };

/**
 * Starts the waiting requests that may run now: those for the tenant of the running ones, or for any if none runs. Keeps
 * strictly to their order, so that many short requests can't block those for another tenant.
 */
const startNext = () => {
  while (waitingTurns[0]) {
    const { tenant, begin } = waitingTurns[0];
    if (runningRequests && tenant !== currentTenant) return;
    waitingTurns.shift();
    if (tenant !== currentTenant) lastSwitch.until = 0;
    currentTenant = tenant;
    runningRequests++;
    begin();
  }
};

/** Waits until a request for this tenant may start: requests for another one may still be running. */
const waitForTurn = (tenant: string) =>
  new Promise<void>((begin) => {
    waitingTurns.push({ tenant, begin });
    startNext();
  });

/**
 * Switches the cloud to this organisation (tenant), for which it answers from then on. Does nothing if it was switched
 * there within the last seconds, unless `anew` is true.
 */
const switchTenantIfNeeded = (tenantId: number, anew = false) => {
  if (!anew && lastSwitch.until > performance.now()) return lastSwitch.done;
  const newSwitch = { until: performance.now() + TENANT_HOLD_MS, done: switchTo(tenantId) };
  lastSwitch = newSwitch;
  newSwitch.done.catch(() => {
    newSwitch.until = 0;
  });
  return newSwitch.done;
};

type Network = Pick<CloudNetwork, 'tenantId'> & { networkName?: string };

/** The cloud's code if the user may not enter a tenant. */
const NO_RIGHT = 19;

/**
 * Returns the error for a tenant that couldn't be entered. If it is another user's, he has ended the sharing: says so,
 * since the cloud only speaks of tenants.
 */
const explainEntry = (error: unknown, { tenantId, networkName }: Network) => {
  const isOthers = tenantId !== store.getState().app.defaultTenantId;
  const hasSharingEnded = isOthers && error instanceof Refused && error.code === NO_RIGHT;
  if (!hasSharingEnded || !networkName) return error;
  return new Refused(I18n.t('projectV2.noLongerShared', { name: networkName }), NO_RIGHT);
};

type Options = {
  /**
   * Switches to the tenant right before the request, and lets no other tenant in until it has ended. For requests that
   * would do harm in another tenant.
   */
  anew?: boolean;
};

/**
 * Sends a request to the cloud in the name of the organisation (tenant) to which the network belongs; without one it is
 * the user's own. The cloud has only one current tenant for a login, so requests for different tenants take turns. A
 * turn lasts a few seconds at most, or with `anew` until the request has ended. So put this around each single request,
 * also in a long job.
 */
export const withTenant = async <T>(
  network: Network,
  request: () => Promise<T>,
  { anew }: Options = {},
): Promise<T> => {
  const tenantId = network.tenantId ?? (await ownTenant());
  network.tenantId = tenantId;
  await waitForTurn(`${readLoginKey()} ${tenantId}`);
  let hasTurn = true;
  const endTurn = () => {
    if (!hasTurn) return;
    hasTurn = false;
    runningRequests--;
    startNext();
  };
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    await switchTenantIfNeeded(tenantId, anew).catch((error) => {
      throw explainEntry(error, network);
    });
    if (!anew) timer = setTimeout(endTurn, TENANT_HOLD_MS);
    return await request();
  } finally {
    clearTimeout(timer);
    endTurn();
  }
};

/** A failed call. It has no data fields, because callers would take missing data for "nothing there". */
type FailedCall = { success: false; code?: number; msg: string; isUnanswered?: true };
type TenantResult<R> = (CloudResult<R> & { success: true }) | FailedCall;

/**
 * Like `withTenant`, for calls that never throw. If the tenant can't be entered, `success` is false, and nothing was
 * sent.
 */
export const callInTenant = <R>(network: Network, call: () => Promise<CloudResult<R>>) =>
  withTenant(network, call).catch((error) => ({ ...failed(error), isUnanswered: undefined })) as Promise<
    TenantResult<R>
  >;
