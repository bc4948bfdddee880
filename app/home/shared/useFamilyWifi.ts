import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { hasHomeWifis } from '#/model/devices/leader';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { requireOnlineRouter } from './routerTrouble';
import { useHomeWifi } from './useHomeWifi';

/**
 * Returns the family's Wi-Fi as `master`, if the home has one, and `edit`, which opens its settings or tells the user
 * why they can't be changed now. `needsPassword`: the settings ask for a password, because the Wi-Fi has none.
 */
export const useFamilyWifi = (network: NetworkRecord, needsPassword = false) => {
  const { data, groups, error, refetch } = useHomeWifi(network);
  const master = groups?.find((group) => group.type === 'master' && group.ssidList.length);
  /** Opens the settings of the family's Wi-Fi, or tells the user why they can't be changed now. */
  const edit = () => {
    const title = I18n.t('baseScene.wifiSetName');
    if (!requireOnlineRouter(network)) return;
    if (!data) {
      // The form would show an outdated password.
      void refetch();
      return toast.showCenterTips(I18n.t('common.loading'));
    }
    if (!groups || !master) return toast.showCenterTips(I18n.t('netInfo.notFound', { nameEn: title }), 2000);
    trackEvent(eventRecords.evClickBaseWifi, undefined, { network });
    // `HomeWifiConfig` takes a second Wi-Fi for the other band of the first, which is true only of home routers.
    if (!hasHomeWifis(network)) return navigate('NetWifiList', { network, fromNimbo: true });
    navigate('HomeWifiConfig', {
      network,
      fromNimbo: true,
      ssidConfig: { ...master, text: title },
      ssidConfigList: groups,
      needsPassword,
    });
  };
  return { isKnown: !!groups, master, error, refetch, edit };
};
