import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import type { IconName } from '#/components/icon/Iconfont';
import { Badge } from '#/components/kit/Badge';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { LateNotice } from '#/components/screen/LateNotice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { hairline, space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { type NoticeClassSummary, naivgateToSingleNoticeClass } from '../registry/accountNotices';
import { readMessageClasses } from './readMessageClasses';

/** With or without a second line, in points: nothing moves once a kind has been counted. */
const KIND_HEIGHT = 60;

const icons: Record<string, IconName> = {
  nimboWarn: 'bell-alert',
  DEMOBOX: 'bullhorn',
  SCORE: 'star',
  SYSTEMNOTICE: 'forum',
  USERBIND: 'account-multiple',
};

/** Lists the kinds of messages with the number of unread ones. A press opens the messages of that kind. */
function MessageKinds({ classes }: { classes: NoticeClassSummary[] }) {
  return (
    <Rows>
      {classes.map(({ id = '', success, desc, content, unReadNum }) =>
        success ? (
          <Row
            key={id}
            icon={icons[id] ?? 'message-text'}
            title={desc}
            note={content}
            right={<Badge text={unReadNum} style={styles.count} />}
            onPress={() => naivgateToSingleNoticeClass(id)}
            lineStyle={styles.kind}
          />
        ) : (
          <View key={id} style={styles.pending}>
            <Skeleton bare rows={1} />
          </View>
        ),
      )}
    </Rows>
  );
}

/**
 * Lists the kinds of messages that the account has, with the number of unread ones. `refreshPage` counts them again
 * whenever the screen comes to the front.
 */
export default function MsgLargeClassList() {
  const t = I18n.t;
  const counts = useSelector(({ notice }: StoreState) => notice.noticeClassSummaryList) as
    | NoticeClassSummary[]
    | undefined;
  const isFetching = useSelector(({ app }: StoreState) => app.fetching);
  const { run, isBusy } = useWrite(readMessageClasses, []);
  /** Whether counting some kind has failed. If it is only empty or not counted yet, `absence` says so. */
  const isCountMissing = counts?.some(({ success, absence }) => !success && !absence);
  // While it is read again, a kind that could not be counted has its place, too.
  const classes = counts?.filter(({ success, absence }) => success || absence === 'pending' || (isBusy && !absence));
  useHeader({ title: t('userCenterIntl.messages') });
  const drawWithoutKinds = () => {
    if (!classes || isFetching || isBusy) return <Skeleton />;
    if (isCountMissing)
      return <Failure title={t('msgCenter.notRead')} message={t('notice.notReadText')} onRetry={run} />;
    return <Empty icon="inbox" title={t('msgCenter.none')} text={t('msgCenter.noneText')} />;
  };
  return (
    <Screen refreshing={isBusy} onRefresh={run}>
      {classes?.length ? (
        <>
          {isCountMissing && !isBusy ? (
            <LateNotice text={t('msgCenter.someNotRead')} action={t('common.retry')} onAction={run} />
          ) : null}
          <MessageKinds classes={classes} />
        </>
      ) : (
        drawWithoutKinds()
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  count: { alignSelf: 'center' },
  kind: { minHeight: KIND_HEIGHT },
  pending: { ...hairline, marginHorizontal: space.l, height: KIND_HEIGHT, justifyContent: 'center' },
});
