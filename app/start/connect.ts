import { registerSceneCard } from '#/components/scene/sceneCards';
import { registerPageServices } from '#/components/web/requests/pageServices';
import { lazyScreen } from '#/core/lazyScreen';
import { installConsoleHook } from '#/core/telemetry/consoleHook';
import { connectTelemetry } from '#/core/telemetry/outside';
import { I18n } from '#/core/text/I18n';
import { olderBridgeProjects } from '#/features/legacyBridges';
import { getScanSource, updateSource, uploadQrImg } from '#/features/netServices';
import { connectLegacyBridges } from '#/features/projectHome';
import { deviceUpgradeProcess } from '#/features/upgrade';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { buildNetworkRecord } from '#/model/store/buildNetworkRecord';
import { speakWith } from '#/platform/phone';
import { commonPost, nimboPost, nimboPostIntl } from '#/services/cloud/transport';

/** Gives the lower layers what they use of the upper ones. */
export const connect = () => {
  connectTelemetry({ nimboPost, nimboPostIntl, commonPost, buildNetworkRecord });
  speakWith(I18n.t);
  registerPageServices({ deviceUpgradeProcess, getScanSource, uploadQrImg, updateSource });
  connectLegacyBridges(olderBridgeProjects);
  registerSceneCard(
    sceneProgramKeyList.loopPrevention.key,
    lazyScreen(() => import('#/features/switchTools/network/SceneLoopSwitch')),
  );
  registerSceneCard(
    sceneProgramKeyList.highDensityLumo.key,
    lazyScreen(() => import('#/features/wireless/density/room/HighDensityLumoOverview')),
  );
  registerSceneCard(
    sceneProgramKeyList.onlineGuard.key,
    lazyScreen(() => import('#/features/sceneApps/access/AccessControlIndex')),
  );
  registerSceneCard(
    sceneProgramKeyList.visitorWiFi.key,
    lazyScreen(() => import('#/features/sceneApps/access/guests/VisitorWifi')),
  );
  registerSceneCard(
    sceneProgramKeyList.iptv.key,
    lazyScreen(() => import('#/features/sceneApps/access/iptv/IptvConf')),
  );
  registerSceneCard(
    sceneProgramKeyList.ipManager.key,
    lazyScreen(() => import('#/features/sceneApps/access/addresses/IpManager')),
  );
  registerSceneCard(
    sceneProgramKeyList.customTunnel.key,
    lazyScreen(() => import('#/features/sceneApps/access/tunnels/CustomTunnel')),
  );
  registerSceneCard(
    sceneProgramKeyList.cctv.key,
    lazyScreen(() => import('#/features/sceneApps/access/CctvTip')),
  );
  registerSceneCard(
    sceneProgramKeyList.cloudPrint.key,
    lazyScreen(() => import('#/features/netServices/printers/CloudPrinte')),
  );
  registerSceneCard(
    sceneProgramKeyList.scanLinkWiFi.key,
    lazyScreen(() => import('#/features/netServices/posters/ScanConnectWifi')),
  );
  registerSceneCard(
    sceneProgramKeyList.nvrLogin.key,
    lazyScreen(() => import('#/features/netServices/cameras/SceneNvrIpcPage')),
  );
  registerSceneCard(
    sceneProgramKeyList.longOffice.key,
    lazyScreen(() => import('#/features/sceneApps/lines/office/RemoteOffice')),
  );
  registerSceneCard(
    sceneProgramKeyList.bandwidthMonitoring.key,
    lazyScreen(() => import('#/features/sceneApps/lines/alarm/BindWidthMonitorIndex')),
  );
  registerSceneCard(
    sceneProgramKeyList.mllb.key,
    lazyScreen(() => import('#/features/sceneApps/lines/Mllb')),
  );
  registerSceneCard(
    sceneProgramKeyList.policyRoute.key,
    lazyScreen(() => import('#/features/sceneApps/lines/policy/PolicyRoute')),
  );
  registerSceneCard(
    sceneProgramKeyList.smartFlowControl.key,
    lazyScreen(() => import('#/features/sceneApps/lines/SmartFlowControl')),
  );
  registerSceneCard(
    sceneProgramKeyList.smartCommunity.key,
    lazyScreen(() => import('#/features/sceneApps/community/SmartCommunity')),
  );
  installConsoleHook();
};
