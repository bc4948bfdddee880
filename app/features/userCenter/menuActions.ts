import { openWebPage } from '#/components/web/openWebPage';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate, navigateByName, type RouteName } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { offerReport } from '#/features/appPages';
import { openLink } from '#/platform/links';
import { remotepushVideo } from '#/services/cloud/videoRoom';
import { askToSignIn } from './askToSignIn';
import { openRepairPage } from './cloudPages';
import type { UserCenterMenuEntry } from './menu';

type MenuAction = {
  to?: RouteName;
  params?: object;
  run?: (entry: UserCenterMenuEntry) => void;
};

const isSignedIn = () => !!store.getState().app.nimboAuth;

/** Opens the help by video. If the user was invited to a call that is still in progress, tells him that instead. */
const openRemotePush = async () => {
  const { app, home } = store.getState();
  const { videoId } = (home.videoInstallObj || {}) as { videoId?: string };
  if (videoId) {
    if (!app.nimboAuth) return askToSignIn('login.needLoginTip');
    const isHere = rememberScreen();
    const { success, status, code } = (await remotepushVideo(videoId, app.nimboAuth.account)) ?? {};
    if (!isHere()) return;
    // The reply has a code only if it comes from the cloud. Without one, the call may still be in progress.
    const isCallGone = !success && !!code;
    if (isCallGone) store.dispatch(appActions.setVideoInstallObj(''));
    else if (!success || status === 'LIVING') return toast.showCenterTips(I18n.t('remotePush.videoIngTips'), 2000);
  }
  navigate('RemotePushGuide');
};

const shared: Record<string, MenuAction> = {
  set: { to: 'GreadSet' },
  log: { run: offerReport },
  kitDemo: { to: 'KitDemo' },
  h5Demo: { run: ({ name }) => openWebPage(name, '/#/UI') },
};

const domestic: Record<string, MenuAction> = {
  ...shared,
  aboutus: { to: 'About' },
  share: { to: 'ShareApp' },
  feedback: { to: 'Suggestion' },
  updateIsGood: { to: 'Update' },
  updateBetaIsBest: { to: 'Update', params: { beta: true } },
  commonProblem: { to: 'Faq', params: { index: 0, fromPage: 'UserCenter' } },
  repairDevice: { run: ({ name }) => openRepairPage(name) },
  thirdAccountBind: { to: 'thirdAccountBind' },
  downExperience: { to: 'ExperienceversionMgr' },
  serviceProvider: {
    run: () => (isSignedIn() ? navigate('serviceProvider') : askToSignIn('login.needLoginTip')),
  },
  /** The page asks for the address itself. */
  remoteCreateNet: { to: 'PrePareNetTunnel' },
  remotePush: { run: () => void openRemotePush() },
};

const intl: Record<string, MenuAction> = {
  ...shared,
  officialWeb: { run: ({ url }) => void openLink(url ?? '').catch(() => toast.show(I18n.t('common.noAccess'))) },
  bom: { to: 'MakeSchemes', params: { isSecondTime: true, selectTab: 0 } },
  PoECalculator: { to: 'PoeCalculator' },
  vu: { to: 'GatewayGuidePre' },
  about: { to: 'About' },
  update: { to: 'Update' },
  feedback: { to: 'Feedback' },
  attendance: { to: 'CheckQRCode', params: { roleInfo: '' } },
  partners: { to: 'PartnerProgramme' },
  joinTeam: { to: 'JoinCompany' },
};

const actionOf = ({ key }: UserCenterMenuEntry): MenuAction | undefined =>
  (Constant.isIntlVersion() ? intl : domestic)[key];

export const runMenuEntry = (entry: UserCenterMenuEntry): void => {
  const { to, params, run } = actionOf(entry) ?? {};
  if (run) run(entry);
  else if (to) navigateByName(to, params);
};
