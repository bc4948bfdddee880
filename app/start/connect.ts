import { registerSceneCard } from '#/components/scene/sceneCards';
import { registerPageServices } from '#/components/web/requests/pageServices';
import { lazyScreen } from '#/core/lazyScreen';
import { installConsoleHook } from '#/core/telemetry/consoleHook';
import { connectTelemetry } from '#/core/telemetry/outside';
import { I18n } from '#/core/text/I18n';
import { deviceUpgradeProcess } from '#/features/upgrade';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import { buildNetworkRecord } from '#/model/store/buildNetworkRecord';
import { speakWith } from '#/platform/phone';
import { commonPost, nimboPost, nimboPostIntl } from '#/services/cloud/transport';

/** Gives the lower layers what they use of the upper ones. */
export const connect = () => {
  connectTelemetry({ nimboPost, nimboPostIntl, commonPost, buildNetworkRecord });
  speakWith(I18n.t);
  registerPageServices({ deviceUpgradeProcess });
  registerSceneCard(
    sceneProgramKeyList.loopPrevention.key,
    lazyScreen(() => import('#/features/switchTools/network/SceneLoopSwitch')),
  );
  registerSceneCard(
    sceneProgramKeyList.highDensityLumo.key,
    lazyScreen(() => import('#/features/wireless/density/room/HighDensityLumoOverview')),
  );
  installConsoleHook();
};
