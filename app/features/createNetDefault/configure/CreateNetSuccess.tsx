import { Row } from '#/components/screen/Row';
import { useWrite } from '#/core/changes/useWrite';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { navigate, type ScreenProps } from '#/core/navigation';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { ResultPage } from '#/features/createNet';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { canSetScene } from './canSetScene';
import { openScenes } from './openScenes';

const POINTS_PER_DEVICE = 10;

/**
 * Shows the result of the creation. The user can go on to the first Wi-Fi, and set the network up for its kind of place
 * (an office, a hotel) if the devices can do that.
 */
export default function CreateNetSuccess({ route }: ScreenProps<'CreateNetSuccess' | 'CreateNetSuccessTunnel'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, mainDevice, networkData, sceneSelected, resultCount } = params;
  const mainDeviceUrl = 'mainDeviceUrl' in params ? params.mainDeviceUrl : undefined;
  const hasScenes = canSetScene(params, !!mainDeviceUrl);

  const sceneSetup = useWrite(() => openScenes(params, mainDeviceUrl), []);
  const setScene = () => {
    const ids = { uuid: getCreateNetUuid(), lnid: network.lnid, sn: mainDevice.serialNumber };
    collectPTechData({ ...ids, eventName: 'CREACT_NET_NEXT_STEP', code: 0, msg: '' }, { select: 'CONFIG_SCENE' });
    trackEvent(eventRecords.evClickNetworkNextStep, { select: 'CONFIG_SCENE' });
    sceneSetup.run();
  };
  const openWifiPage = (createdNetwork: NetworkRecord) => {
    const wifiParams = { network: createdNetwork, networkData, isGotoNetworkDetail: true, isNeedGotoHome: false };
    if (mainDeviceUrl) return navigate('CreateNetSetWifiTunnel', { ...wifiParams, mainDeviceUrl });
    if (mainDevice.productType !== 'WIM') return navigate('CreateNetSetWifi', wifiParams);
    // These home routers have a page of their own for their Wi-Fis. It gets the record itself, not a copy: the record
    // goes on to the project's page, and the cloud may still add the group.
    createdNetwork.masterList = networkData.masterList;
    navigate('HomeWifiList', { network: createdNetwork, isGotoNetworkDetail: true });
  };
  return (
    <ResultPage
      created={params}
      mainDeviceUrl={mainDeviceUrl}
      hasScenes={hasScenes}
      onWifi={openWifiPage}
      reward={t('createNet.auditPassGet', { count: POINTS_PER_DEVICE * resultCount })}
    >
      {hasScenes ? (
        <Row
          icon="office"
          title={t('createNet.setScene')}
          note={t('createNet.setSceneNote', { scene: nimboKeyMapSceneTypeName(sceneSelected) })}
          disabled={sceneSetup.isBusy}
          onPress={setScene}
        />
      ) : null}
    </ResultPage>
  );
}
