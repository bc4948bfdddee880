import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';
import { openWifiOf } from '../../shared/openWifi';
import { lacksMain, whyAway } from '../../shared/routerTrouble';
import type { HomeStatus } from './HomeHeader';

/** Returns the home's state in a few words. Until `state` has data, the home's record may be outdated. */
export const homeStatusOf = (home: NetworkRecord, state: { isError: boolean; data?: object }): HomeStatus => {
  const { productTypeCountList } = home;
  if (state.isError) return { tone: 'neutral', icon: 'cloud-off-outline', text: I18n.t('home.unknown') };
  if (!state.data) return { tone: 'neutral', icon: 'refresh', text: I18n.t('NetInfoDetail.initData') };
  const { onlineCount, totalCount } = countProductTypeNum(productTypeCountList);
  if (lacksMain(home)) return { tone: 'danger', icon: 'alert-circle-outline', text: I18n.t('home.noMain') };
  const why = whyAway(home);
  if (why === 'restarting') return { tone: 'primary', icon: 'restart', text: I18n.t('devDetail.restarting') };
  if (why) return { tone: 'primary', icon: 'progress-clock', text: I18n.t('projectV2.updating') };
  if (!onlineCount) return { tone: 'danger', icon: 'alert-circle-outline', text: I18n.t('project.deviceOffline') };
  if (openWifiOf(home)) return { tone: 'warning', icon: 'alert-circle-outline', text: I18n.t('home.openWifi') };
  const text = I18n.t(onlineCount < totalCount ? 'home.partlyOnline' : 'project.netStateNormal');
  return onlineCount < totalCount
    ? { tone: 'warning', icon: 'alert-circle-outline', text }
    : { tone: 'success', icon: 'check-circle', text };
};
