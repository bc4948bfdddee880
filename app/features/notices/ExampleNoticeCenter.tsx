/*
 * Draws the notices that the store holds and reads nothing from the cloud itself. An empty list
 * leads to a placeholder, a failure or an all-clear, and a filled one to a scrolling list of
 * cards. The flag `noticesUnread` matters in both cases: it replaces the all-clear by a failure,
 * or adds a warning above the cards. Retrying dispatches a new scan, whose outcome comes back
 * through the store.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { LongList } from '#/components/screen/LongList';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, type } from '#/components/theme';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import { NoticeCard } from './NoticeCard';
import { type NoticeRecord, olderThan } from './registry/NoticeRecord';
import { getCurrentNetwork } from './registry/networkNotices';

/**
 * Joins several fields, because notices may agree in some of them, such as two alarms of one type
 * from different devices. The list and the card must use the same key.
 */
const keyOf = ({ data: { warnType, id, sn, warnTypeDesc, warnLog } }: NoticeRecord) =>
  [warnType, id, sn, warnTypeDesc, warnLog].join(' ');

/** Reads again what could not be read. */
const retry = () => store.dispatch(appActions.scanNotice({ force: false }));

/**
 * Lists the notices about the current network, such as problems with its devices. Says if some of them could not be
 * read.
 */
export default function ExampleNoticeCenter() {
  const t = I18n.t;
  const { noticeList = [], noticesUnread } = useSelector(({ notice }: StoreState) => notice);
  const isFetching = useSelector(({ app }: StoreState) => app.fetching);
  const network = getCurrentNetwork();
  const { networkName, timezone } = network ?? {};
  // Only a clear `false` forbids deleting. Without a network, or if the right is unknown, the rows
  // for it are offered.
  const mayDelete = !network || mayWrite(network) !== false;
  useHeader({ title: t('home2.attention'), subtitle: networkName });
  if (!noticeList.length) {
    // An empty list alone doesn't prove that all is well: if some notices could not be read, the
    // user must not be told that there are none.
    const verdict = noticesUnread ? (
      <Failure title={t('notice.notRead')} message={t('notice.notReadText')} onRetry={retry} />
    ) : (
      <Empty icon="chenggong" title={t('notice.none')} text={t('notice.noneText')} />
    );
    // The placeholder shows only while the list is empty. During a later scan, the cards already
    // there stay visible.
    return <Screen>{isFetching ? <Skeleton kind="block" /> : verdict}</Screen>;
  }
  const olderCount = olderThan(noticeList as NoticeRecord[]);
  // The screen's own scrolling is off because `LongList` scrolls; nested in another scroll view, a
  // list can't tell which rows are visible.
  return (
    <Screen scroll={false}>
      <LongList
        data={noticeList as NoticeRecord[]}
        keyExtractor={keyOf}
        contentContainerStyle={styles.page}
        // Urgent notices may arrive last, but have to be seen first.
        maintainVisibleContentPosition={{ disabled: true }}
        ListHeaderComponent={
          noticesUnread ? (
            <View style={styles.card}>
              <Notice text={t('notice.someNotRead')} action={t('common.retry')} onAction={retry} />
            </View>
          ) : null
        }
        ListFooterComponent={
          olderCount ? <Text style={type.note}>{t('notice.older', { count: olderCount })}</Text> : null
        }
        renderItem={({ item }) => (
          <View style={styles.card}>
            {/* With a key, a running action isn't shown at the notice that takes its place. */}
            <NoticeCard key={keyOf(item)} notice={item} {...{ timezone, mayDelete }} />
          </View>
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l, paddingBottom: 30 },
  card: { paddingBottom: space.m },
});
