import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { goBackToPage } from '#/core/helpers/goBack';
import { sameMac } from '#/core/helpers/mac';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { LookOnly } from '../shared/LookOnly';
import { AppLimitGrid } from './AppLimitGrid';
import { ChildPager } from './ChildPager';
import { guardObstacleOf, hasGuardService } from './guarded';
import { OffTimes } from './OffTimes';
import { firstTabClients, useGuarded, useUsage } from './useGuarded';

type Props = { route: ScreenProps<'Guard'>['route'] | ScreenProps<'GuardOld'>['route'] };

/**
 * Shows one child's device at a time: what it may do now, the times at which it has no Internet, and the applications
 * that it may use. The user turns the pages to see the others.
 */
export default function GuardPage({ route }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = true, staInfo, source } = route.params;
  const guardQuery = useGuarded(network);
  const guardedClients = (guardQuery.data?.staList ?? []).filter(({ isConfigAcl }) => isConfigAcl);
  const usageQuery = useUsage(network, guardedClients);

  const [mac, setMac] = useState(staInfo?.mac);
  // Shows a client that has just been added.
  useEffect(() => setMac(staInfo?.mac), [staInfo]);
  const index = Math.max(
    0,
    guardedClients.findIndex((client) => sameMac(client.mac, mac ?? '')),
  );
  const client = guardedClients[index];

  const leavePage = () => (source === 'staInfo' ? back(route) : goBackToPage(undefined, 'HomeTabs'));
  useBackButton(leavePage);
  const addClient = () => navigate('GuardStaList', { network, fromNimbo });
  useHeader({
    title: t('guardKid.title'),
    subtitle: network.networkName,
    onBack: leavePage,
    right: { label: t('guardKid.add'), icon: 'plus', onPress: addClient },
  });

  const reason = guardObstacleOf(network);
  const target = { network, fromNimbo };
  return (
    <Screen {...guardQuery.pull}>
      <LookOnly network={network} />
      {reason ? <LateNotice text={reason} /> : null}
      <Reading
        query={guardQuery}
        failure={t('guardKid.notRead')}
        isEmpty={() => !guardedClients.length}
        empty={
          <Empty
            icon="shield-check"
            title={t('guardKid.nobody')}
            text={t('guardKid.nobodyText')}
            action={t('guardKid.start')}
            onAction={addClient}
          />
        }
      >
        {() =>
          client ? (
            <>
              <ChildPager
                {...{ network, guardedClients, currentPage: index }}
                usage={usageQuery.data?.list ?? firstTabClients(network)?.staList}
                onTurn={(page) => setMac(guardedClients[page]?.mac)}
                onEnded={() => guardedClients.length === 1 && leavePage()}
              />
              <OffTimes {...target} client={client} />
              {hasGuardService(network) ? <AppLimitGrid {...target} guardData={client} /> : null}
            </>
          ) : null
        }
      </Reading>
    </Screen>
  );
}
