import { lookForDevice } from '#/components/network/lookForDevice';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { refuse } from '#/components/overlay/refuse';
import { Constant } from '#/core/constants/Constant';
import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getUserActivateState } from '#/features/account';
import { askToSignIn } from '#/features/userCenter';
import { requestPermission } from '#/platform/phone';

const login = () => store.getState().app.nimboAuth;

const askFor = (textKey: string) => askToSignIn(textKey, 'projectV2.goLogin');

/** Returns whether the user may create a project now. If not, tells him why. */
export const mayAddProject = (): boolean => {
  const account = login();
  if (!account) {
    askFor('projectV2.addProjectNeedLogin');
    return false;
  }
  if (Constant.isIntlVersion()) {
    if (!account.isActivate) void getUserActivateState();
    // Undefined, as right after signing in or without a connection, is no refusal.
    if (account.permitCreateGroup === false) return refuse(I18n.t('projectV2.noPermissionToCreate'));
  }
  store.dispatch(appActions.isSelFilter(false));
  return true;
};

/** Creates a network by joining the Wi-Fi of its device. */
export const createByWifi = async () => {
  if (!(await mayUseWifi())) return;
  trackEvent(eventRecords.createVanlo);
  setCreateNetUuid(Date.now());
  navigate(Constant.isIntlVersion() ? 'PrePareNet3' : 'PrePareNet', await lookForDevice());
};

/** Adds a device by its code. The page starts with the camera, not with typing the number. */
export const addByCode = async () => {
  if (!login()) return askFor('projectV2.sweepCodeAddDevTip');
  const { success, msg } = await requestPermission({ type: 'camera', tipTextPre: I18n.t('common.scanQrCode') });
  if (!success) return refuse(msg);
  navigate('ScanDeviceQrCode', { activeTab: 0 });
};
