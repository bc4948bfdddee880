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
import { onlineRouter } from '../shared/onlineRouter';
import type { SceneKey } from './sceneItems';

type Opened = {
  network: NetworkRecord;
  groups?: HomeWifiGroup[];
  staList?: AclStaInfo[];
};

const openWifi = ({ network, groups: ssidConfigList }: Opened, type: 'smart' | 'guest') => {
  if (!hasHomeWifis(network)) return navigate('NetWifiList', { network, fromNimbo: true });
  // An empty form would say that there is no such Wi-Fi.
  if (!ssidConfigList) return toast.showCenterTips(I18n.t('common.loading'));
  const ssidConfig = ssidConfigList.find((group) => group.type === type);
  if (ssidConfig) navigate('HomeWifiConfig', { network, fromNimbo: true, ssidConfig, ssidConfigList });
};

const openGuard = ({ network, staList }: Opened) => {
  const { router, reason } = onlineRouter(network);
  if (!router) return toast.showCenterTips(reason, 4000);
  if (router.devMode !== 'ROUTER') return toast.showCenterTips(I18n.t('scene.needsRouterMode'), 4000);
  const target = { network, fromNimbo: true };
  if (!hasGuardService({ ...network, masterList: [router] })) return navigate('AclUserList', target);
  // Until the clients have been read, opens the page that reads them.
  const isNobody = !!staList && !staList.some(({ isConfigAcl }) => isConfigAcl);
  navigate(isNobody ? 'GuardOpenTips' : 'Guard', target);
};

const pages: Record<SceneKey, (opened: Opened) => void> = {
  online_guard: openGuard,
  smart_home: (opened) => openWifi(opened, 'smart'),
  guest_ssid: (opened) => openWifi(opened, 'guest'),
  game: ({ network }) => navigate('GameAccelerate', { network }),
  health: ({ network }) => navigate('HealthModePage', { network }),
  blacklist: ({ network }) => navigate('UserBlackList', { network, fromNimbo: true }),
  cloud_print: ({ network }) =>
    navigate('SmartView', { network, curSene: { key: 'cloud_print', name: I18n.t('CloudPrinter.mainTitle') } }),
};

export const openScene = (key: SceneKey, opened: Opened) => {
  trackEvent(eventRecords.evClickSenceItem, { key }, { network: opened.network });
  pages[key](opened);
};
