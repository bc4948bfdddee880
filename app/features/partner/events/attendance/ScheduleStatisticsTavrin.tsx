import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { PagesEnd } from '#/components/screen/PagesEnd';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { usePages } from '#/core/usePages';
import { useRead } from '#/core/useRead';
import { demandList } from '#/services/cloud/cloudCall';
import { getTavrinStatistics, ownAccount } from '../eventCalls';
import { timeText } from '../eventTimes';
import { EVENTS_KEY } from '../lists/useEvents';
import { SignedInScreen } from '../SignedInScreen';
import { CountsNotice } from './CountsNotice';
import { PeopleList } from './PeopleList';
import { useKitVisitorsToday } from './useAttendance';

const PAGE_SIZE = 10;

const countOf = ({ data, isFetching }: { data?: { count?: number }; isFetching: boolean }) =>
  data?.count ?? (isFetching ? '…' : '–');

/**
 * Lists all visitors of an organiser's events where branded kits are handed out, and says how many came today and in
 * total.
 */
export default function ScheduleStatisticsTavrin({ route: { params } }: ScreenProps<'ScheduleStatisticsTavrin'>) {
  const t = I18n.t;
  const userId = params?.vadUserId || ownAccount();
  useHeader({ title: t('Workshop.kitVisitors'), subtitle: params?.name });
  const visitorsToday = useKitVisitorsToday(userId);
  // Asks for a page with one visitor: the reply also has the number of all.
  const allVisitors = useRead([EVENTS_KEY, 'kit total', userId], () => getTavrinStatistics(userId, 1, 1));
  const pages = usePages([EVENTS_KEY, 'kit visitors', userId], {
    firstPage: 1,
    size: PAGE_SIZE,
    read: async (page, size) => {
      const { success, msg, data, count } = await getTavrinStatistics(userId, size, page);
      return { success, msg, data: success ? demandList(data) : [], totalCount: count };
    },
    idOf: ({ userId: visitor, createTime }) => `${visitor} ${createTime}`,
  });
  return (
    <SignedInScreen
      scroll={false}
      top={
        <View style={styles.head}>
          <Text style={type.row}>{t('Workshop.tavrinTodayAttend')}</Text>
          <StatusBadge tone="primary" text={`${countOf(visitorsToday)}`} />
          <View style={styles.total}>
            <Iconfont name="customerlibrary" size={18} color={Colors.text2} />
            <Text style={type.text}>{labelled(t('Workshop.tavrinTotalAttend'), countOf(allVisitors))}</Text>
          </View>
        </View>
      }
    >
      <CountsNotice counts={[visitorsToday, allVisitors]} />
      <PeopleList
        title={t('Workshop.title')}
        query={{ ...pages, error: pages.isFetchNextPageError ? null : pages.error }}
        failure={t('Workshop.visitorsNotRead')}
        empty={t('Workshop.noVisitors')}
        idOf={({ userId: visitor }) => visitor}
        linesOf={({ userId: visitor, createTime }) => [visitor, timeText(createTime)]}
        onEnd={pages.readOn}
        end={<PagesEnd pages={pages} />}
      />
    </SignedInScreen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s, paddingVertical: space.m },
  total: { flexDirection: 'row', alignItems: 'center', gap: space.xs, marginLeft: 'auto' },
});
