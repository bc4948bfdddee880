import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';
import { openWifiOf } from '../../shared/openWifi';
import { lacksMain, whyAway } from '../../shared/routerTrouble';
import type { HomeStatus } from './HomeHeader';

/**
 * Returns the home's state in a few words: its worst problem, or that all is well. `state`: the query that updates the
 * home's record. Until it has data, the record may be outdated, so the state is that it is being read.
 */
export const homeStatusOf = (home: NetworkRecord, state: { isError: boolean; data?: object }): HomeStatus => {
  const { productTypeCountList } = home;
  if (state.isError) return { tone: 'neutral', icon: 'cloud-off-outline', text: I18n.t('home.unknown') };
  if (!state.data) return { tone: 'neutral', icon: 'refresh', text: I18n.t('NetInfoDetail.initData') };
  const { onlineCount, totalCount } = countProductTypeNum(productTypeCountList);
  if (lacksMain(home)) return { tone: 'danger', icon: 'alert-circle-outline', text: I18n.t('home.noMain') };
  const awayReason = whyAway(home);
  if (awayReason === 'restarting') return { tone: 'primary', icon: 'restart', text: I18n.t('devDetail.restarting') };
  if (awayReason) return { tone: 'primary', icon: 'progress-clock', text: I18n.t('projectV2.updating') };
  if (!onlineCount) return { tone: 'danger', icon: 'alert-circle-outline', text: I18n.t('project.deviceOffline') };
  if (openWifiOf(home)) return { tone: 'warning', icon: 'alert-circle-outline', text: I18n.t('home.openWifi') };
  if (onlineCount < totalCount) {
    return { tone: 'warning', icon: 'alert-circle-outline', text: I18n.t('home.partlyOnline') };
  }
  return { tone: 'success', icon: 'check-circle', text: I18n.t('project.netStateNormal') };
};
