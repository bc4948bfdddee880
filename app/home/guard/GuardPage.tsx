import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { goBackToPage } from '#/core/helpers/goBack';
import { sameMac } from '#/core/helpers/mac';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { LookOnly } from '../shared/LookOnly';
import { AppLimitGrid } from './AppLimitGrid';
import { ChildPager } from './ChildPager';
import { guardObstacle, hasGuardService } from './guarded';
import { OffTimes } from './OffTimes';
import { firstTabClients, useGuarded, useUsage } from './useGuarded';

type Props = { route: ScreenProps<'Guard'>['route'] | ScreenProps<'GuardOld'>['route'] };

/** The guarded clients one at a time, with their times and applications. */
export default function GuardPage({ route }: Props) {
  const t = I18n.t;
  const { network, fromNimbo = true, staInfo, source } = route.params;
  const read = useGuarded(network);
  const guarded = (read.data?.staList ?? []).filter(({ isConfigAcl }) => isConfigAcl);
  const usage = useUsage(network, guarded);

  const [mac, setMac] = useState(staInfo?.mac);
  // Shows a client that has just been added.
  useEffect(() => setMac(staInfo?.mac), [staInfo]);
  const index = Math.max(
    0,
    guarded.findIndex((client) => sameMac(client.mac, mac ?? '')),
  );
  const client = guarded[index];

  const leave = () => (source === 'staInfo' ? back(route) : goBackToPage(undefined, 'HomeTabs'));
  useBackButton(leave);
  const add = () => navigate('GuardStaList', { network, fromNimbo });
  useHeader({
    title: t('guardKid.title'),
    subtitle: network.networkName,
    onBack: leave,
    right: { label: t('guardKid.add'), icon: 'plus', onPress: add },
  });

  const reason = guardObstacle(network);
  const target = { network, fromNimbo };
  return (
    <Screen {...read.pull}>
      <LookOnly network={network} />
      {reason ? <Notice text={reason} /> : null}
      <Reading
        query={read}
        failure={t('guardKid.notRead')}
        isEmpty={() => !guarded.length}
        empty={
          <Empty
            icon="shield-check"
            title={t('guardKid.nobody')}
            text={t('guardKid.nobodyText')}
            action={t('guardKid.start')}
            onAction={add}
          />
        }
      >
        {() =>
          client ? (
            <>
              <ChildPager
                {...{ network, guarded, at: index }}
                usage={usage.data?.list ?? firstTabClients(network)?.staList}
                onTurn={(page) => setMac(guarded[page]?.mac)}
                onEnded={() => guarded.length < 2 && leave()}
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
