import { tell } from '#/components/overlay/tell';
import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** The Wi-Fi is saved: says so, and leaves its screens. On site that leads home, since the phone may be elsewhere now. */
export const leaveWifi = (fromNimbo: boolean): void => {
  tell('netInfo.confUpdateSuccess', I18n.t(fromNimbo ? 'netInfo.devInDealing1' : 'netInfo.devInDealing2'));
  if (fromNimbo) {
    refreshNetInfoDetail(true);
    back({ key: (getTargetRouteByName('NetWifiList') ?? getTargetRouteByName('HomeWifiList'))?.key });
  } else goBackToPage(undefined, 'HomeTabs');
};
