import { useHeader } from '#/components/header/useHeader';
import { LateNotice } from '#/components/screen/LateNotice';
import { recoveryAction } from '#/components/screen/recoveryAction';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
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
  const { clients = [], rules, fault } = query.data ?? {};
  const hasRules = rules === 'read';
  const { choose, isBusy } = useOpenRules(route.params);
  const rulesNotice =
    rules === 'unread' ? (
      <LateNotice
        text={sentences(t('accessControl.rulesUnread'), fault)}
        // The cloud has the rules, also on site.
        {...recoveryAction({ message: fault }, query.refetch, true)}
      />
    ) : undefined;
  return (
    <ClientList
      network={network}
      query={query}
      clients={clients}
      fromNimbo={fromNimbo}
      failure={t('accessControl.getUserListFail')}
      notice={isBusy ? <LateNotice text={t('common.pleaseWait')} /> : rulesNotice}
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
