import { StatCard } from '#/components/screen/StatCard';
import type { Tone } from '#/components/theme';
import { formatDateTime } from '#/core/helpers/format';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getNetScore2 } from '#/services/cloud/networkSettings';
import { callInTenant } from '#/services/cloud/tenants';
import { diagnosisOf, scorePage } from '../pages/diagnosisPage';
import { type DetailWidgetProps, UNREAD } from './DetailWidgetProps';
import { useUplink } from './useUplink';

const states: Record<string, { text: string; tone: Tone } | undefined> = {
  A: { text: 'NetInfoDetail.stateGood', tone: 'success' },
  B: { text: 'NetInfoDetail.stateFair', tone: 'warning' },
  C: { text: 'NetInfoDetail.statePoor', tone: 'danger' },
};

/** Shows the cloud's score for the state of the network, from 0 to 100. A press opens the reasons for it. */
export function NetScoreBoard({ network, fromNimbo }: DetailWidgetProps) {
  const t = I18n.t;
  const { cloudFault } = useUplink({ network, fromNimbo });
  const { data, error, isFetching, dataUpdatedAt } = useRead(['score', network.lnid], () =>
    callInTenant(network, () => getNetScore2(network)),
  );
  if (cloudFault) return null;
  const { totalScore, level = '' } = error ? {} : (data ?? {});
  const state = totalScore === undefined ? undefined : states[level];
  const time = formatDateTime(dataUpdatedAt, 'hh:mm');
  const stateText = state && t('NetInfoDetail.stateAt', { state: t(state.text), time });
  const unreadText = t(isFetching ? 'Common.loading' : 'NetInfoDetail.stateNotRead');
  return (
    <StatCard
      label={t('NetInfoDetail.projectState')}
      value={totalScore ?? UNREAD}
      tone={state?.tone}
      note={totalScore === undefined ? unreadText : stateText}
      hasLongNote
      onPress={() => navigate('NetScoreDetail', { ...diagnosisOf(network), url: scorePage(network) })}
    />
  );
}
