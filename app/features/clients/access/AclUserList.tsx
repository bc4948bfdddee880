import { useHeader } from '#/components/header/useHeader';
import { LateNotice } from '#/components/screen/LateNotice';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ClientList } from '../terminals/ClientList';
import { AclClientRow } from './AclClientRow';
import { useAclClients } from './useAclClients';
import { useOpenRules } from './useOpenRules';

/**
 * Lists the network's clients with whether they may use the Internet now, those with rules first. A press opens a
 * client's rules.
 */
export default function AclUserList({ route }: ScreenProps<'AclUserList'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  useHeader({
    title: t('netInfo.userList'),
    // The plain list of clients has the same title.
    subtitle: t('accessControl.accessControl'),
    right: {
      label: t('accessControl.accessControl'),
      icon: 'yiwenshuoming',
      onPress: () => navigate('AccessControlIndex', { network, fromNimbo }),
    },
  });
  const query = useAclClients(network, fromNimbo);
  const { clients = [], rules } = query.data ?? {};
  const hasRules = rules === 'read';
  const { choose, isBusy } = useOpenRules(route.params);
  const rulesNotice = rules === 'unread' ? 'accessControl.rulesUnread' : undefined;
  const notice = isBusy ? 'common.pleaseWait' : rulesNotice;
  return (
    <ClientList
      network={network}
      query={query}
      clients={clients}
      fromNimbo={fromNimbo}
      failure={t('accessControl.getUserListFail')}
      notice={notice && <LateNotice text={t(notice)} />}
    >
      {(client, badge) => (
        <AclClientRow
          client={client}
          fromNimbo={fromNimbo}
          isKnown={hasRules}
          badge={badge}
          disabled={isBusy}
          onPress={() => choose(client, hasRules)}
        />
      )}
    </ClientList>
  );
}
