import { refuse } from '#/components/overlay/refuse';
import { Urls } from '#/core/constants/Urls';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { eventRecords, eventRecordType } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { type Created, whyNotInCloud } from '#/features/createNet';
import { allSceneList } from '#/model/scene/sceneTables';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import { getMeasureId } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import { kestroTriggerCwmpInform } from '#/services/device/enrolment';
import { isGatewayTooOld } from './canSetScene';
import { findManagedSwitches } from './managedSwitches';

/**
 * Waits until the cloud has a new network, then opens the pages that set it up for its kind of place (an office, a
 * hotel). Tells the user if it can't be done. If he has left the screen meanwhile, opens nothing. `mainDeviceUrl`: the
 * devices' address if the phone is elsewhere.
 */
export const openScenes = async (created: Created, mainDeviceUrl?: string): Promise<void> => {
  const { mainDevice, sceneSelected, resultDeviceList, resultCount, networkData } = created;
  if (isGatewayTooOld(mainDevice)) return void refuse(I18n.t('createNet.curVuNoSupport'));
  const isStillOpen = rememberScreen();
  // The setup needs the network in the cloud, and it may still be on its way there.
  await syncEnd();
  if (!isStillOpen()) return;
  const { lnid } = created.network;
  const [network = created.network] = networkStore.queryNetwork({
    filter: (otherNetwork) => otherNetwork.lnid === lnid,
  });
  if (!network.nimboGroupId) {
    return void refuse(networkStore.isRefused(network) ? I18n.t('createNet2.notStored') : whyNotInCloud(network));
  }

  /** Ids for usage statistics, which are sent only on site. */
  const tags = mainDeviceUrl ? {} : eventRecordType.vanloStartNet;
  // While the next page opens, the devices report to the cloud, and the cloud looks for managed switches.
  if (!mainDeviceUrl) void kestroTriggerCwmpInform(Urls.kestro, network.kestroUserToken);
  const { routeDevice } = networkData;
  if (routeDevice) {
    const isRouter = !!routeDevice.productClass?.includes('KOV');
    void findManagedSwitches({ ...network, mainDeviceUrl }, isRouter ? 'knet' : 'ovra');
  }
  const scene = nimboKeyMapSceneTypeName(sceneSelected);
  const entry = I18n.t('createNet.beginPage');
  trackEvent(eventRecords.evClickSceneCfg, { scene, entry, ...tags }, { network, fromNimbo: false });
  const { mainDeviceSn = mainDevice.serialNumber, mainProductType = mainDevice.productType } = network;
  // The cloud measures the setup. The next pages name the measurement in their calls (`opsid`), and end it.
  const measurement = await callInTenant(network, () => getMeasureId(lnid, mainDeviceSn, mainProductType));
  if (!isStillOpen()) return;
  navigate('PageTopoFind', {
    network,
    resultDeviceList,
    fromNimbo: true,
    isFirstEnter: true,
    ...tags,
    sceneSelected: allSceneList.find(({ nimboKey }) => nimboKey === sceneSelected)?.key ?? 'customize',
    totalDevCount: resultCount,
    // -1: nothing is measured.
    opsid: measurement.success ? measurement.data : -1,
  });
};
