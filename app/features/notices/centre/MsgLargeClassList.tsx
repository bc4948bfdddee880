import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import type { IconName } from '#/components/icon/Iconfont';
import { Badge } from '#/components/kit/Badge';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { cloudReachable } from '#/services/cloud/transport';
import { type NoticeClassSummary, naivgateToSingleNoticeClass } from '../registry/accountNotices';
import { readMessageClasses } from './readMessageClasses';

const icons: Record<string, IconName> = {
  nimboWarn: 'bell-alert',
  DEMOBOX: 'bullhorn',
  SCORE: 'star',
  SYSTEMNOTICE: 'forum',
  USERBIND: 'account-multiple',
};

function Classes({ classes }: { classes: NoticeClassSummary[] }) {
  return (
    <Rows>
      {classes.map(({ id = '', desc, content, unReadNum }) => (
        <Row
          key={id}
          icon={icons[id] ?? 'message-text'}
          title={desc}
          note={content}
          right={<Badge text={unReadNum} style={styles.count} />}
          onPress={() => naivgateToSingleNoticeClass(id)}
        />
      ))}
    </Rows>
  );
}

/** The kinds of messages that the account has. They are counted anew whenever the screen comes to the front. */
export default function MsgLargeClassList() {
  const t = I18n.t;
  const classes = useSelector(({ notice }: StoreState) => notice.noticeClassSummaryList) as
    | NoticeClassSummary[]
    | undefined;
  const isFetching = useSelector(({ app }: StoreState) => app.fetching);
  const { run, isBusy } = useWrite(readMessageClasses, []);
  useHeader({ title: t('userCenterIntl.messages') });
  return (
    <Screen refreshing={isBusy} onRefresh={run}>
      {classes?.length ? (
        <Classes classes={classes} />
      ) : !classes || isFetching || isBusy ? (
        <Skeleton />
      ) : cloudReachable ? (
        <Empty icon="inbox" title={t('msgCenter.none')} text={t('msgCenter.noneText')} />
      ) : (
        <Failure title={t('msgCenter.notRead')} message={t('notice.notReadText')} onRetry={run} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({ count: { alignSelf: 'center' } });
