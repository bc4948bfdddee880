import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { usePages } from '#/core/usePages';
import { askStaffName, getTeamMemberSelf, renameSelf } from '#/features/company';
import { getBindMsgList, setReadBindMsg } from '#/services/cloud/customerBind';
import { BINDINGS_KEY, BindCard } from './BindCard';
import type { BindMessage } from './bindMessage';
import { PagedCards } from './PagedCards';

const idOf = ({ id }: BindMessage) => id;

/**
 * Lists the messages and requests about partners and staff. The user can mark all of them as read; once he has joined
 * a company, he is asked for his name.
 */
export default function UserBind({ route: { params } }: ScreenProps<'UserBind'>) {
  const t = I18n.t;
  const { run: markAllAsRead, isBusy } = useWrite(
    () => {
      trackEvent(eventRecords.evAllMsgReaded);
      return setReadBindMsg();
    },
    [BINDINGS_KEY],
    () => toast.showCenterTips(t('msgCenter.setAllRead'), 3000),
  );
  const saveName = useWrite(renameSelf, [], (msg) => toast.showCenterTips(msg || t('staffCompany.nameSaved'), 2000));
  useHeader({
    title: params?.title ?? t('userBind.partnership'),
    right: { label: t('msgCenter.readAll'), onPress: markAllAsRead, disabled: isBusy },
  });
  const pages = usePages<BindMessage>([BINDINGS_KEY], { size: 20, read: getBindMsgList, idOf });
  const askForName = () => {
    askStaffName('', saveName.run);
    // Since accepting, the user belongs to a company.
    void getTeamMemberSelf();
  };
  return (
    <PagedCards
      pages={pages}
      keyOf={idOf}
      failure={t('msgCenter.notRead')}
      empty={<Empty icon="account-multiple" title={t('msgCenter.none')} text={t('userBind.noneText')} />}
      renderCard={(message) => <BindCard message={message} onJoined={askForName} />}
    />
  );
}
