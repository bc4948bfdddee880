/*
 * Turns one partner query into a screen. The network comes in with the route and goes on to the
 * pages for inviting, handing over and changing a right. `Reading` takes the query and shows a
 * failure, an empty state or the rows, while the hand-over row and the invite button stand outside
 * it and don't depend on the answer. Refreshing the screen runs the same query again.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isShared } from '#/model/share/isShared';
import { receiverName } from './choices';
import { usePartners } from './managers';

/**
 * Lists the users with whom the network is shared, whether each was invited as a colleague or as the owner, and what he
 * may do. The user can change that, invite another user, or hand the network over to its owner.
 */
export default function NetShareIndex({ route }: ScreenProps<'NetShareIndex'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('netShare.netShare'), subtitle: network.networkName });
  // Stays above the early return below, because React needs hooks to run in the same order at each
  // render. The query is thus set up even for a network that has been handed over.
  const partners = usePartners(network);
  // The network has been handed over meanwhile.
  if (isShared(network)) {
    return (
      <Screen>
        <Notice tone="primary" text={t('projectV2.onlyShareSelfNet')} />
      </Screen>
    );
  }
  // A badge appears only where the cloud reported a right: `READ` gives the neutral one, `WRITE`
  // the primary one, and a missing right gives none. The note is the translated name of the
  // receiver, or the raw label if it is unknown.
  return (
    <Screen
      refreshing={partners.isRefetching}
      onRefresh={() => void partners.refetch()}
      foot={
        <Button type="primary" onPress={() => navigate('CreateShareCode', { network })}>
          {t('netShare.invite')}
        </Button>
      }
    >
      <Rows>
        <Row
          title={t('NetSend.title')}
          note={t('NetSend.note')}
          icon="home"
          onPress={() => navigate('NetSend', { network })}
        />
      </Rows>
      <Reading
        query={partners}
        failure={t('netShare.noPartnersRead')}
        isEmpty={({ managers }) => !managers.length}
        empty={<Empty icon="account-multiple" title={t('netShare.nobody')} text={t('netShare.nobodyText')} />}
      >
        {({ managers }) => (
          <Rows title={t('netShare.sharedWith')}>
            {managers.map((manager) => (
              <Row
                key={manager.userId}
                title={manager.userName}
                note={receiverName(manager.userAliasName)}
                right={
                  manager.privilege ? (
                    <StatusBadge
                      tone={manager.privilege === 'READ' ? 'neutral' : 'primary'}
                      text={t(manager.privilege === 'READ' ? 'netShare.look' : 'netShare.manage')}
                    />
                  ) : undefined
                }
                onPress={() => navigate('EditSharePermit', { network, manager })}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
