import { lookForDevice } from '#/components/network/lookForDevice';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { refuse } from '#/components/overlay/refuse';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { store } from '#/core/store/store';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { loginAuth } from '#/features/account';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect, wifiToJoin } from '#/services/device/phoneWifi';
import { homeRouters } from '../../setup/prepare/homeRouters';

/** Opens the login. `source`: from where, for the statistics. */
export const signIn = (source: string) => {
  trackEvent(eventRecords.evClickLogin, { source });
  return loginAuth(undefined, 'HomeLogin');
};

/**
 * Opens the setup of a new router, for a new home or as the first router of `emptyHome`. If no user is signed in, opens
 * the login instead; if he may not change `emptyHome`, tells him so. Does nothing if he leaves the screen before that is
 * known.
 */
export const gotoCreateNet = async (emptyHome?: NetworkRecord) => {
  if (!store.getState().app.nimboAuth) return signIn('添加路由器');
  const isHere = rememberScreen();
  try {
    if (emptyHome) await demandWriting(emptyHome);
  } catch (error) {
    if (isHere()) refuse((error as Error).message);
    return;
  }
  if (!isHere() || !(await mayUseWifi())) return;
  setCreateNetUuid(Date.now());
  const start = await lookForDevice();
  navigate('PrePareNet', { ...start, isCreateAtcurNet: !!emptyHome, curNetWork: emptyHome });
};

/**
 * Lets the user choose another Wi-Fi for a home's router that takes its Internet from one. The page that opens finds the
 * router first, for which the phone has to be on the router's own Wi-Fi.
 */
export const gotoChooseUpstream = async ({ ssidList, mainSsid, mainProductClass }: NetworkRecord) => {
  if (!(await mayUseWifi())) return;
  const { success: isOnWifi, linkSSID } = await checkWifiConnect(ssidList, mainSsid);
  const SSID = isOnWifi ? linkSSID : wifiToJoin(ssidList, mainSsid);
  if (!SSID) return gotoCreateNet();
  setCreateNetUuid(Date.now());
  const [firstModel, ...otherModels] = homeRouters;
  const selectProduct = otherModels.find(({ name }) => name === mainProductClass) ?? firstModel;
  if (selectProduct) navigate('FindDeviceAndCheckNet', { SSID, selectProduct });
};

/** Opens the page that adds a router to extend the home's Wi-Fi, or tells the user why the home can't have one now. */
export const gotoAddMeshDevice = async (home: NetworkRecord) => {
  const { privilegeMode, masterList = [] } = home;
  if (privilegeMode === 'READ') return refuse(I18n.t('projectV2.onlyReadSharedProject'));
  const [main] = masterList;
  if (!main) return refuse(I18n.t('project.noRouterToExtend'));
  if (!isOnlineNow(main)) return refuse(I18n.t('project.offlineToExtend'));
  if (!(await mayUseWifi())) return;
  trackEvent(eventRecords.evClickAddNetwork, { type: 'exten' });
  return navigate('PrePareAddMesh', { network: home });
};
