import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import type { NoticeRecord } from '../registry/NoticeRecord';
import { MessageHead } from './MessageHead';

export const MESSAGES_KEY = 'messages of the account';

/** Shows a message for the account. A press marks it as read. */
export function MessageCard({ message: { data, navigateFunc } }: { message: NoticeRecord }) {
  const { run } = useWrite(() => navigateFunc(data), [MESSAGES_KEY]);
  const { warnTypeDesc, createTime, warnLog, read } = data;
  return (
    <Card>
      <MessageHead title={warnTypeDesc} time={createTime} unread={read === false} onRead={run} />
      <Text style={type.text}>{warnLog}</Text>
    </Card>
  );
}
