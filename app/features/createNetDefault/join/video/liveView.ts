import { tell } from '#/components/overlay/tell';
import { Urls } from '#/core/constants/Urls';
import { toast } from '#/core/helpers/toast';
import type { TvInvitation } from '#/core/helpers/tvPassword';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { askToSignIn } from '#/features/userCenter';
import { type LiveViewEvent, liveView } from '#/platform/liveView';
import { type PermissionType, platformName, requestPermission } from '#/platform/phone';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { remotepushVideo, UpdateRemotepushVideo } from '#/services/cloud/videoRoom';

const needed: PermissionType[] = ['camera', 'pictures', 'savePictures', 'audio'];

/** Asks for the permissions of a video call, up to the first refusal. iPhones ask for the others when it begins. */
export const permissionsVideo = async (): Promise<{ success: boolean; msg: string }> => {
  for (const type of platformName === 'ios' ? needed.slice(0, 1) : needed) {
    const { success, msg } = await requestPermission({ type, tipTextPre: I18n.t('remotePush.pageTitle') });
    if (!success) return { success, msg };
  }
  return { success: true, msg: '' };
};

const records = new Map([
  ['tunnelError', eventRecords.liveStreamRecordExperInvit],
  ['closeVideo', eventRecords.liveStreamRecordCloseVideo],
  ['clickShowDemo', eventRecords.liveStreamRecordShowDemo],
  ['closeRecordDemo', eventRecords.liveStreamRecordCloseShowDemo],
  ['closeRecordExper', eventRecords.liveStreamRecordCloseExper],
  ['clickReturn', eventRecords.liveStreamRecordReturnRn],
  ['beginExper', eventRecords.liveStreamRecordBeginExper],
  ['experInvit', eventRecords.liveStreamRecordExperInvit],
]);

export const liveStreamRecords = (event: LiveViewEvent): void => {
  const record = records.get(event.type);
  if (record) trackEvent(record, event.roomId, { ...event });
};

/** The invitation that this phone has received, if any. */
export const pendingInvitation = () => (store.getState().home.videoInstallObj || {}) as Partial<TvInvitation>;

const ACTIVITY = 'LiveViewActivity';
const NO_ACCOUNT = '999999';

let isListening = false;

/** What the call's own page needs. `isShowExper` and `period` are always the same. */
type LiveViewStart = {
  roomId: string;
  sn: string;
  accountId: string;
  curAccount: string;
  userFlag?: string;
  accessKey?: string;
  nimboUrl: string;
  nimbo4Url: string;
  nimboProxyPath: string;
  isShowExper: boolean;
  period: number;
  /** The user was invited to the call. */
  isLoopEnter: boolean;
};

/**
 * Opens the video call in the given room, by default in that of the invitation that this phone has received. Tells the
 * user if there is no room, or if the cloud refuses. If he isn't signed in, asks him to do that instead.
 */
export const _ovraVideoRoom = async (roomId?: string, serialNumber?: string): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return askToSignIn('login.needLoginTip');
  const { account: accountId = NO_ACCOUNT, userFlag, key } = nimboAuth;
  const invitation = pendingInvitation();
  const isInvited = !roomId;
  const videoId = roomId || invitation.videoId;
  const sn = serialNumber || invitation.deviceSn;
  if (!videoId || !sn) return toast.showCenterTips(I18n.t('remotePush.noSignal'), 2000);
  const reply = await remotepushVideo(videoId, accountId);
  if (!reply?.success) return tell('common.notice', I18n.t('remotePush.cantVideoTips1'));
  const record: LiveViewStart = {
    roomId: videoId,
    accountId,
    userFlag,
    accessKey: key,
    nimboUrl: Urls.nimbo,
    nimbo4Url: getNimbo4Url(),
    nimboProxyPath: Urls.nimboPath.proxy.replace('{key}', () => `${key}`),
    isShowExper: true,
    sn,
    period: 2,
    curAccount: accountId,
    isLoopEnter: isInvited,
  };
  // The call runs beside the application, and reports events until it ends.
  if (!isListening) liveView.addLiveViewListener(liveStreamRecords);
  isListening = true;
  await liveView.start(ACTIVITY, JSON.stringify(record));
  const { liveStreamRecordBeginProvider, liveStreamRecordBeginInstaller } = eventRecords;
  trackEvent(isInvited ? liveStreamRecordBeginInstaller : liveStreamRecordBeginProvider, videoId);
};

const demandPermissions = async () => {
  const { success, msg } = await permissionsVideo();
  if (!success) throw new Error(msg);
};

/** Asks for the permissions and opens the call. */
export const enterVideoRoom = async (roomId: string, serialNumber: string): Promise<void> => {
  await demandPermissions();
  trackEvent(eventRecords.liveStreamRecordEnterProvider, roomId);
  await _ovraVideoRoom(roomId, serialNumber);
};

/** Accepts an invitation and opens its call. Then it is no longer pending. */
export const followInvitation = async (invitation: Partial<TvInvitation>): Promise<void> => {
  const { videoId = '', accountId = '' } = invitation;
  await demandPermissions();
  const accepted = await UpdateRemotepushVideo(videoId, accountId, 'ACCEPT');
  if (!accepted?.success) throw new Error(accepted?.msg);
  trackEvent(eventRecords.liveStreamRecordReceiveInstaller, videoId);
  store.dispatch(appActions.setVideoInstallObj(invitation));
  await _ovraVideoRoom();
  store.dispatch(appActions.setVideoInstallObj(''));
};
