import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { Alarm } from '#/services/switch/cloud/care';

type PortAlarm = Alarm & { createTime?: number; warnLog?: string; solution?: string };

/** Shows a card for each alarm of a port: what is wrong, since when, and what to do about it. */
export const PortAlarms = ({ alarms }: { alarms: PortAlarm[] }) =>
  alarms.map(({ createTime, warnLog, solution }, index) => (
    <Card
      // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes while it is shown
      key={index}
      title={I18n.t('switch.portAbnormalTip')}
      badge={<StatusBadge tone="danger" text={I18n.t('common.abnormal')} />}
    >
      {createTime ? (
        <Text style={type.note}>
          {I18n.t('switch.ErrIs', { time: formatDateTime(createTime, 'yyyy-MM-dd hh:mm') })}
        </Text>
      ) : null}
      {warnLog ? <Text style={type.text}>{warnLog}</Text> : null}
      {solution ? <Text style={type.text}>{labelled(I18n.t('common.processSuggestion'), solution)}</Text> : null}
    </Card>
  ));
