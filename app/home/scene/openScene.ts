import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { hasHomeWifis } from '#/model/devices/leader';
import type { HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { hasGuardService } from '../guard/guarded';
import { onlineRouterOf } from '../shared/onlineRouterOf';
import type { SceneKey } from './sceneItems';

/** What the page of an item is opened with. The Wi-Fis and clients are missing until they have been read. */
type SceneData = {
  network: NetworkRecord;
  groups?: HomeWifiGroup[];
  staList?: AclStaInfo[];
  /** The client whose limits are shown first. */
  client?: AclStaInfo;
};

/** Opens the settings of the Wi-Fi for smart devices, or for guests. */
const openWifi = ({ network, groups: ssidConfigList }: SceneData, type: 'smart' | 'guest') => {
  if (!hasHomeWifis(network)) return navigate('NetWifiList', { network, fromNimbo: true });
  // An empty form would say that there is no such Wi-Fi.
  if (!ssidConfigList) return toast.showCenterTips(I18n.t('common.loading'));
  const ssidConfig = ssidConfigList.find((group) => group.type === type);
  if (ssidConfig) navigate('HomeWifiConfig', { network, fromNimbo: true, ssidConfig, ssidConfigList });
};

/**
 * Opens the limits for children, or an introduction if no client has any. Tells the user why if the router can't set
 * them.
 */
const openGuard = ({ network, staList, client }: SceneData) => {
  const { router, reason } = onlineRouterOf(network);
  if (!router) return toast.showCenterTips(reason, 4000);
  if (router.devMode !== 'ROUTER') return toast.showCenterTips(I18n.t('scene.needsRouterMode'), 4000);
  const target = { network, fromNimbo: true };
  if (!hasGuardService({ ...network, masterList: [router] })) return navigate('AclUserList', target);
  // Until the clients have been read, opens the page that reads them.
  const isNobodyGuarded = !!staList && !staList.some(({ isConfigAcl }) => isConfigAcl);
  if (isNobodyGuarded) navigate('GuardOpenTips', target);
  else navigate('Guard', { ...target, staInfo: client });
};

const pages: Record<SceneKey, (data: SceneData) => void> = {
  online_guard: openGuard,
  smart_home: (data) => openWifi(data, 'smart'),
  guest_ssid: (data) => openWifi(data, 'guest'),
  game: ({ network }) => navigate('GameAccelerate', { network }),
  health: ({ network }) => navigate('HealthModePage', { network }),
  blacklist: ({ network }) => navigate('UserBlackList', { network, fromNimbo: true }),
  cloud_print: ({ network }) =>
    navigate('SmartView', { network, curSene: { key: 'cloud_print', name: I18n.t('CloudPrinter.mainTitle') } }),
};

/** Opens the page of an item of the family tab. */
export const openScene = (key: SceneKey, data: SceneData) => {
  trackEvent(eventRecords.evClickSenceItem, { key }, { network: data.network });
  pages[key](data);
};
