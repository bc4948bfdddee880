import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { commonDelay } from '#/core/helpers/time';
import { reset } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { persistor, store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner } from '#/model/store/ownership';
import { splitSecrets } from '#/model/store/recordSecrets';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { clearSyncingFlag } from '#/model/sync/syncRun';
import { getAppVersion, platformName } from '#/platform/phone';
import { push } from '#/platform/push';
import { nimbo4Post, nimboGet } from '#/services/cloud/transport';
import type { Reply } from '../shared/refusals';
import { endLogin, forgetDetails, openLogin } from '../shared/session';
import { preLogin } from './carrierLogin';
import { leaveNetworks, pendingNetworks } from './ownNetworks';

/** Any known model does: this only tests whether the cloud answers. */
const KNOWN_MODEL = 'KIV20';
const MAX_PUSHES = 3;
const PUSH_PAUSE_MS = 1000;
const DELETION_TIMEOUT_MS = 3000;

const cloudAnswers = async () => {
  try {
    return (await nimboGet<Reply>(Urls.nimboPath.deviceClass(KNOWN_MODEL), {}, 10000)).code === 0;
  } catch {
    return false;
  }
};

/** Returns a network without the devices' passwords and sessions. Its Wi-Fis stay: the cloud was to get them. */
const withoutSecrets = (network: NetworkRecord): NetworkRecord => {
  const { ssidList, ssidPassword } = network;
  return { ...JSON.parse(splitSecrets(network).openText), ssidList, ssidPassword };
};

type SyncErrorReport = {
  accountId?: string | null;
  appPlatform: string;
  appVersion: string;
  networkDescription: string;
};

const reportRefused = async (networks: NetworkRecord[]) => {
  const body: SyncErrorReport = {
    accountId: store.getState().app.userFlag,
    appPlatform: platformName,
    appVersion: getAppVersion(),
    networkDescription: JSON.stringify(networks.map(withoutSecrets)),
  };
  const { code, status_code, msg } = await nimbo4Post(Urls.nimbo4Path.saveSyncError, body, {}, 10000, false);
  if (code || status_code) throw new Error(msg);
};

/** A network whose Wi-Fi passwords can't be read isn't sent to the cloud. It stays here until its owner returns. */
const canBeSent = (network: NetworkRecord) => networkStore.isUnlocked(network);

/**
 * Returns title and text of the reason why the user can't sign out now, if any. Before that, sends to the cloud what it
 * still lacks of his networks, and reports to the makers the networks that the cloud has refused.
 */
const findObstacle = async (account: string): Promise<[string, string] | undefined> => {
  const isAnyUnsent = () => pendingNetworks(account, 'NOSYNC').some(canBeSent);
  if (!(await cloudAnswers())) return ['account.exitAccountFail', 'common.noAccess'];
  // While another synchronisation is under way, `syncNetworks` does nothing.
  clearSyncingFlag();
  for (let i = 0; i < MAX_PUSHES && isAnyUnsent(); i++) {
    await syncNetworks(true);
    await commonDelay(PUSH_PAUSE_MS);
  }
  if (isAnyUnsent()) return ['account.exitAccountFail', 'sync.syncNotFinished'];
  // A synchronisation begins with the deletions. Unfinished ones wait here for the owner.
  if (pendingNetworks(account, 'DELETE').length) await Promise.race([syncNetworks(), commonDelay(DELETION_TIMEOUT_MS)]);
  const refusedNetworks = pendingNetworks(account, 'SYNCERR').filter(canBeSent);
  try {
    if (refusedNetworks.length) await reportRefused(refusedNetworks);
  } catch (error) {
    console.log('refused networks not reported', error);
    return ['sync.hasUnSyncNetworks', 'account.exitForbidden'];
  }
  return undefined;
};

const openStartPage = () => (Constant.isHomeApp() ? reset([{ routeName: 'HomeTabs' }]) : openLogin());

/**
 * Sends the user's last changes to the cloud, signs him out and removes his data from the phone. If they can't be sent,
 * tells him why, and he stays signed in, unless his login has expired. Networks that the cloud doesn't have stay on the
 * phone, hidden until he signs in again.
 */
export const logOut = async (): Promise<void> => {
  const currentLogin = () => store.getState().app.nimboAuth;
  const login = currentLogin();
  const account = getOwner() ?? '';
  const reason = login && (await findObstacle(account));
  const isStillSignedIn = !!currentLogin();
  // Another user has signed in.
  if (isStillSignedIn && !isCurrentLogin(login)) return;
  // An expired login can't send anything: the rest stays here for its owner.
  if (reason && isStillSignedIn) return tell(reason[0], I18n.t(reason[1]));
  endLogin(true);
  forgetDetails();
  store.dispatch(appActions.setDataSchemeList([]));
  // The phone's next user must get no messages for this account.
  push.deleteAlias({ sequence: 0 });
  // If the application is closed now, the login must not come back with some networks missing.
  const isStored = await persistor.flush();
  const remainingNetworks = await leaveNetworks(account);
  if (Constant.isHomeApp()) void preLogin();
  openStartPage();
  if (!isStored) tell('common.notice', I18n.t('account.signOutNotStored'));
  if (remainingNetworks.some((network) => !isStillSignedIn || !canBeSent(network)))
    tell('common.notice', I18n.t('account.leftOnPhone'));
};
