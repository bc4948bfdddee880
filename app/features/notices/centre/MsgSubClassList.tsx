import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { useWrite } from '#/core/changes/useWrite';
import type { ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { usePages } from '#/core/usePages';
import { useRead } from '#/core/useRead';
import { getMsgModuleList, updateAllMsgReaded } from '#/services/cloud/messages';
import { getGlobleNotice } from '../registry/accountNotices';
import type { NoticeRecord } from '../registry/NoticeRecord';
import { MESSAGES_KEY, MessageCard } from './MessageCard';
import { PagedCards } from './PagedCards';

const idOf = ({ data }: NoticeRecord) => `${data.id}`;
const userFlagOf = () => store.getState().app.nimboAuth?.userFlag ?? '';

/** Lists the account's messages of one kind. The user can mark all of them as read. */
export default function MsgSubClassList({ route: { params } }: ScreenProps<'MsgSubClassList'>) {
  const t = I18n.t;
  const { title = '', messageType } = params;
  const { data: modules } = useRead([MESSAGES_KEY, 'modules'], () => getMsgModuleList(userFlagOf()));
  const unreadCount = modules?.data?.find(({ id }) => id === messageType)?.unReadNum;
  const { run: markAllAsRead, isBusy } = useWrite(() => updateAllMsgReaded(userFlagOf(), messageType), [MESSAGES_KEY]);
  useHeader({
    title,
    right: !!unreadCount && { label: t('msgCenter.readAll'), onPress: markAllAsRead, disabled: isBusy },
  });
  const pages = usePages([MESSAGES_KEY, messageType], {
    firstPage: 1,
    size: 20,
    read: (page, size) => getGlobleNotice(page, size, {}, messageType),
    idOf,
  });
  return (
    <PagedCards
      pages={pages}
      keyOf={idOf}
      failure={t('msgCenter.notRead')}
      empty={<Empty icon="inbox" title={t('msgCenter.none')} />}
      renderCard={(message) => <MessageCard message={message} />}
    />
  );
}
