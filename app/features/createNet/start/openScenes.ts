import { refuse } from '#/components/network/refuse';
import { Urls } from '#/core/constants/Urls';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { toast } from '#/core/helpers/toast';
import { hasRoute, navigateByName } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getMeasureId } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { kestroTriggerCwmpInform } from '#/services/device/enrolment';
import type { Created } from '../routes';
import { isGatewayTooOld } from './canSetScene';

const PAGE = 'PageTopoFind';

/** Goes on to what the place needs beyond Wi-Fi and cables. */
export const openScenes = async (created: Created): Promise<void> => {
  const { network, mainDevice, sceneSelected, resultDeviceList, resultCount } = created;
  if (!hasRoute(PAGE)) return toast.showCenterTips(I18n.t('NetInfoDetail.noModule'));
  if (isGatewayTooOld(mainDevice)) return void refuse(I18n.t('createNet.curVuNoSupport'));
  void kestroTriggerCwmpInform(Urls.kestro, network.kestroUserToken);
  const scene = nimboKeyMapSceneTypeName(sceneSelected);
  const entry = I18n.t('createNet.beginPage');
  trackEvent(eventRecords.evClickSceneCfg, { scene, entry }, { network, fromNimbo: false });
  const { lnid, mainDeviceSn = mainDevice.serialNumber, mainProductType = mainDevice.productType } = network;
  const { success, data } = await callInTenant(network, () => getMeasureId(lnid, mainDeviceSn, mainProductType));
  navigateByName(PAGE, {
    ...{ network, sceneSelected, resultDeviceList, fromNimbo: true, isFirstEnter: true },
    totalDevCount: resultCount,
    opsid: success ? data : -1,
  });
};
