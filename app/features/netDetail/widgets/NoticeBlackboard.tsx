import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { noticeLine, useNotices } from '#/features/notices';
import type { DetailWidgetProps } from './DetailWidgetProps';

const MAX_SHOWN = 3;

const open = () => navigate('ExampleNoticeCenter');

/**
 * Lists the network's first notices: pinned ones, then problems, then hints, each the newest first. A press opens the
 * page with all of them. Shows nothing if there are none.
 */
export function NoticeBlackboard({ network, fromNimbo }: DetailWidgetProps) {
  const { notices, older: olderCount, isUnread: isIncomplete } = useNotices(network, fromNimbo);
  if (!notices.length && !isIncomplete) return null;
  // Pinned notices come first already, the newest of the others next. Problems ("warn") move up behind the pinned ones.
  const isUrgent = ({ data }: (typeof notices)[number]) => !!data.pinned || data.fenglei === 'warn';
  const sortedNotices = [...notices].sort((a, b) => Number(isUrgent(b)) - Number(isUrgent(a)));
  const hiddenCount = notices.length + olderCount - MAX_SHOWN;
  return (
    <Rows title={I18n.t('NetInfoDetail.notices')}>
      {sortedNotices.slice(0, MAX_SHOWN).map(({ data }) => (
        <Row
          key={[data.warnType, data.id, data.sn, data.warnTypeDesc, data.warnLog].join(' ')}
          icon="alert-circle-outline"
          iconColor={data.fenglei === 'warn' ? Colors.danger5 : Colors.primary5}
          title={data.warnTypeDesc}
          note={noticeLine(data)}
          onPress={open}
        />
      ))}
      {hiddenCount > 0 ? <Row title={I18n.t('notice.more', { count: hiddenCount })} onPress={open} /> : null}
      {isIncomplete ? <Row icon="cloud-off-outline" title={I18n.t('notice.someNotRead')} onPress={open} /> : null}
    </Rows>
  );
}
