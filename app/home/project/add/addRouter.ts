import { lookForDevice } from '#/components/network/lookForDevice';
import { mayUseWifi } from '#/components/network/mayUseWifi';
import { refuse } from '#/components/overlay/refuse';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { loginAuth } from '#/features/account';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** `source`: for the statistics. */
export const signIn = (source: string) => {
  trackEvent(eventRecords.evClickLogin, { source });
  return loginAuth(undefined, 'HomeLogin');
};

/** Sets up a new router, as a new home or as the first router of `emptyHome`. */
export const gotoCreateNet = async (emptyHome?: NetworkRecord) => {
  if (!store.getState().app.nimboAuth) return signIn('添加路由器');
  try {
    if (emptyHome) await demandWriting(emptyHome);
  } catch (error) {
    return refuse((error as Error).message);
  }
  if (!(await mayUseWifi())) return;
  setCreateNetUuid(Date.now());
  const start = await lookForDevice();
  navigate('PrePareNet', { ...start, isCreateAtcurNet: !!emptyHome, curNetWork: emptyHome });
};

/** Adds a router that extends the home's Wi-Fi. */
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
