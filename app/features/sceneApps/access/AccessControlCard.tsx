import { Text } from 'react-native';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { AclClientRow, useAclClients, useOpenRules } from '#/features/clients';

/** Clients with rules come first. */
const MAX_CLIENTS_SHOWN = 6;

/**
 * Lists the network's first few clients, whether or not there are rules for their Internet access, and shows which
 * clients have such rules. The user can open the rules of a client, or the list of all clients. Notices say if the
 * rules or the wired clients couldn't be read.
 */
export default function AccessControlCard({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const query = useAclClients(network, fromNimbo);
  const { choose: openRules, isBusy } = useOpenRules({ network, fromNimbo });
  const openAll = () => navigate('AclUserList', { network, fromNimbo });
  return (
    <Reading
      query={query}
      loading={<Skeleton />}
      failure={t('accessControl.getUserListFail')}
      isEmpty={({ clients }) => !clients.length}
      empty={<Empty icon="account-multiple" title={t('netInfo.noClients')} text={t('netInfo.noClientsText')} />}
    >
      {({ clients, rules, isPartial }) => (
        <>
          {isPartial ? <Notice text={t('netInfo.withoutCables')} /> : null}
          {rules === 'unread' ? <Notice text={t('accessControl.rulesUnread')} /> : null}
          <Rows
            head={
              <Text role="heading" style={type.header}>
                {t('accessControl.accessControl')}
              </Text>
            }
          >
            {clients.slice(0, MAX_CLIENTS_SHOWN).map((client) => (
              <AclClientRow
                key={client.mac}
                client={client}
                fromNimbo={fromNimbo}
                isKnown={rules === 'read'}
                disabled={isBusy}
                onPress={() => openRules(client, rules === 'read')}
              />
            ))}
            {clients.length > MAX_CLIENTS_SHOWN ? (
              <Row
                icon="account-multiple"
                iconColor={Colors.primary5}
                title={t('accessControl.allClients')}
                value={clients.length}
                onPress={openAll}
              />
            ) : null}
          </Rows>
        </>
      )}
    </Reading>
  );
}
