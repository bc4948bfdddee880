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

/** Any model that the cloud knows: the question is whether it answers. */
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

/** The devices' passwords and sessions stay here. The Wi-Fis go along: they are what the cloud was to be given. */
const forReport = (network: NetworkRecord): NetworkRecord => {
  const { ssidList, ssidPassword } = network;
  return { ...JSON.parse(splitSecrets(network).open), ssidList, ssidPassword };
};

const report = async (networks: NetworkRecord[]) => {
  const body = {
    accountId: store.getState().app.userFlag,
    appPlatform: platformName,
    appVersion: getAppVersion(),
    networkDescription: JSON.stringify(networks.map(forReport)),
  };
  const { code, status_code, msg } = await nimbo4Post(Urls.nimbo4Path.saveSyncError, body, {}, 10000, false);
  if (code || status_code) throw new Error(msg);
};

/** What the cloud can be given: a network whose Wi-Fi passwords can't be read stays here until its owner comes back. */
const isWhole = (network: NetworkRecord) => networkStore.isUnlocked(network);

/** Why this is no time to sign out. Title and text, or nothing. */
const objection = async (account: string): Promise<[string, string] | undefined> => {
  const waits = () => pendingNetworks(account, 'NOSYNC').some(isWhole);
  if (!(await cloudAnswers())) return ['account.exitAccountFail', 'common.noAccess'];
  clearSyncingFlag();
  for (let i = 0; i < MAX_PUSHES && waits(); i++) {
    await syncNetworks(true);
    await commonDelay(PUSH_PAUSE_MS);
  }
  if (waits()) return ['account.exitAccountFail', 'sync.syncNotFinished'];
  // A synchronisation begins with the deletions. What is not deleted in time waits here for its owner.
  if (pendingNetworks(account, 'DELETE').length) await Promise.race([syncNetworks(), commonDelay(DELETION_TIMEOUT_MS)]);
  const refused = pendingNetworks(account, 'SYNCERR').filter(isWhole);
  try {
    if (refused.length) await report(refused);
  } catch (error) {
    console.log('refused networks not reported', error);
    return ['sync.hasUnSyncNetworks', 'account.exitForbidden'];
  }
  return undefined;
};

const leadOut = () => (Constant.isHomeApp() ? reset([{ routeName: 'HomeTabs' }]) : openLogin());

/** Signs out unless a network has yet to reach the cloud. */
export const logOut = async (): Promise<void> => {
  const loginNow = () => store.getState().app.nimboAuth;
  const login = loginNow();
  const account = getOwner() ?? '';
  const reason = login && (await objection(account));
  const isLasting = !!loginNow();
  // Somebody else has signed in.
  if (isLasting && !isCurrentLogin(login)) return;
  // One that has run out by itself gives the cloud nothing more: what waits for it stays here for its owner.
  if (reason && isLasting) return tell(reason[0], I18n.t(reason[1]));
  endLogin(true);
  forgetDetails();
  store.dispatch(appActions.setDataSchemeList([]));
  // Whoever has the phone next is told nothing of this account.
  push.deleteAlias({ sequence: 0 });
  // Whoever closes the application now must not find himself signed in, and some of his networks gone.
  await persistor.flush();
  const left = await leaveNetworks(account);
  if (Constant.isHomeApp()) void preLogin();
  leadOut();
  if (left.some((network) => !isLasting || !isWhole(network))) tell('common.notice', I18n.t('account.leftOnPhone'));
};
