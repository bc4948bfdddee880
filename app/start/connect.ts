import { registerSceneCard } from '#/components/scene/sceneCards';
import { registerPageServices } from '#/components/web/requests/pageServices';
import { waitForDrawing } from '#/core/helpers/time';
import { installConsoleHook } from '#/core/telemetry/consoleHook';
import { connectTelemetry } from '#/core/telemetry/outside';
import { I18n } from '#/core/text/I18n';
import { olderBridgeProjects } from '#/features/legacyBridges';
import { connectLegacyBridges } from '#/features/projectHome';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { buildNetworkRecord } from '#/model/store/buildNetworkRecord';
import { speakWith } from '#/platform/phone';
import { commonPost, nimboPost, nimboPostIntl } from '#/services/cloud/transport';

/**
 * Registers the card that a project's page shows for each programme. Programmes are extras that a project can use, such
 * as the protection against loops or a Wi-Fi for guests.
 */
const registerSceneCards = () => {
  registerSceneCard(
    sceneProgramKeyList.loopPrevention.key,
    () => import('#/features/switchTools/network/SceneLoopSwitch'),
  );
  registerSceneCard(
    sceneProgramKeyList.highDensityLumo.key,
    () => import('#/features/wireless/density/room/HighDensityLumoOverview'),
  );
  registerSceneCard(sceneProgramKeyList.onlineGuard.key, () => import('#/features/sceneApps/access/AccessControlCard'));
  registerSceneCard(
    sceneProgramKeyList.visitorWiFi.key,
    () => import('#/features/sceneApps/access/guests/VisitorWifi'),
  );
  registerSceneCard(sceneProgramKeyList.iptv.key, () => import('#/features/sceneApps/access/iptv/IptvConf'));
  registerSceneCard(sceneProgramKeyList.ipManager.key, () => import('#/features/sceneApps/access/addresses/IpManager'));
  registerSceneCard(
    sceneProgramKeyList.customTunnel.key,
    () => import('#/features/sceneApps/access/tunnels/CustomTunnel'),
  );
  registerSceneCard(sceneProgramKeyList.cctv.key, () => import('#/features/sceneApps/access/CctvTip'));
  registerSceneCard(sceneProgramKeyList.cloudPrint.key, () => import('#/features/netServices/printers/CloudPrinte'));
  registerSceneCard(
    sceneProgramKeyList.scanLinkWiFi.key,
    () => import('#/features/netServices/posters/ScanConnectWifi'),
  );
  registerSceneCard(sceneProgramKeyList.nvrLogin.key, () => import('#/features/netServices/cameras/SceneNvrIpcPage'));
  registerSceneCard(sceneProgramKeyList.longOffice.key, () => import('#/features/sceneApps/lines/office/RemoteOffice'));
  registerSceneCard(
    sceneProgramKeyList.bandwidthMonitoring.key,
    () => import('#/features/sceneApps/lines/alarm/BindWidthMonitorIndex'),
  );
  registerSceneCard(sceneProgramKeyList.mllb.key, () => import('#/features/sceneApps/lines/Mllb'));
  registerSceneCard(sceneProgramKeyList.policyRoute.key, () => import('#/features/sceneApps/lines/policy/PolicyRoute'));
  registerSceneCard(
    sceneProgramKeyList.smartFlowControl.key,
    () => import('#/features/sceneApps/lines/SmartFlowControl'),
  );
  registerSceneCard(
    sceneProgramKeyList.smartCommunity.key,
    () => import('#/features/sceneApps/community/SmartCommunity'),
  );
};

/** Gives the lower layers the functions of the upper ones that they call: they may not import these. */
export const connect = () => {
  // Wrapped, so that the modules run only when they are first used.
  connectTelemetry({
    nimboPost: (...request) => nimboPost(...request),
    // What a press opens is drawn first: each request costs a slow phone some time.
    nimboPostIntl: async (...request) => {
      await waitForDrawing();
      return nimboPostIntl(...request);
    },
    commonPost: (...request) => commonPost(...request),
    buildNetworkRecord: (...network) => buildNetworkRecord(...network),
  });
  speakWith(I18n.t);
  registerPageServices({
    deviceUpgradeProcess: async (...upgrade) => (await import('#/features/upgrade')).deviceUpgradeProcess(...upgrade),
    getScanSource: async (...picture) => (await import('#/features/netServices')).getScanSource(...picture),
    uploadQrImg: async (...picture) => (await import('#/features/netServices')).uploadQrImg(...picture),
    updateSource: async (...picture) => (await import('#/features/netServices')).updateSource(...picture),
  });
  connectLegacyBridges(olderBridgeProjects);
  registerSceneCards();
  installConsoleHook();
};
