import { useEffect, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { pageColumn, useWholeWindow } from '#/components/pageWidth';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { paintStatusBar } from '#/core/helpers/statusBar';
import { useIsInFront } from '#/core/inFront';
import { lazyScreen } from '#/core/lazyScreen';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { UpdateOffer } from '#/features/projectHome';
import { getOwner } from '#/model/store/ownership';
import { getAppName } from '#/platform/phone';
import { isLookOnly } from '../shared/LookOnly';
import { NotReached } from '../shared/NotReached';
import { gotoCreateNet, signIn } from './add/addRouter';
import { chooseHome, useCurrentHome } from './homes/currentHome';
import { explainOtherNetworks, isInCloud } from './homes/readHomes';
import { setTabsHome } from './homes/useHomeState';
import { useHomes } from './homes/useHomes';
import { useSharingEnded } from './homes/useSharingEnded';
import { useUser } from './homes/useUser';
import { HomeHeader } from './page/HomeHeader';
import { HomePage } from './page/HomePage';
import { NoHome } from './page/NoHome';
import { overview } from './page/overview';
import { RepeaterAway } from './page/RepeaterAway';
import { useAppState } from './page/useAppState';

const HomeChooser = lazyScreen(() => import('./homes/HomeChooser'));
const NewRouterOffer = lazyScreen(() => import('./add/NewRouterOffer'));

/** Offers wait, because they aren't what the user came for. */
const OFFERS_DELAY_MS = 3000;

/** Homes that were read within this time are not read again when the user returns. */
const FRESH_MS = 30000;

/** Makes the status bar light while the page is in front: its header is blue, the pages that cover it are white. */
const useLightStatusBar = () => {
  const isFocused = useIsInFront();
  useEffect(() => {
    if (!isFocused) return;
    paintStatusBar('light-content', 'transparent');
    return () => paintStatusBar('dark-content', Colors.bg3);
  }, [isFocused]);
};

/**
 * The home owner's first page. Shows his home with its state and clients, and lets him choose another of his homes.
 * Without a home, says why, or offers to add a router. Also offers to set up a new router nearby, and updates of the
 * application.
 */
export default function Project() {
  const { account, userName } = useUser();
  const { homes, homesQuery } = useHomes(account);
  const { home, lastName } = useCurrentHome(homes);
  const [isShowNetworkList, setShowNetworkList] = useState(false);
  const [isPulled, setPulled] = useState(false);
  const [returnCount, setReturnCount] = useState(0);
  const [mayOffer, setMayOffer] = useState(false);
  useLightStatusBar();
  useWholeWindow();
  useSharingEnded(home, homes, account);
  const onReturn = () => {
    setReturnCount((count) => count + 1);
    if (!account || Date.now() - homesQuery.dataUpdatedAt < FRESH_MS) return;
    void homesQuery.refetch();
    // Renews all tabs: an installer or the family may have changed the home meanwhile.
    if (home) void queryClient.invalidateQueries({ predicate: ({ queryKey }) => queryKey[1] === home.lnid });
  };
  useAppState(account, onReturn, homesQuery.refetch);
  useEffect(() => {
    const timer = setTimeout(() => {
      setMayOffer(true);
      void HomeChooser.preload();
    }, OFFERS_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  const isEmpty = home?.totalCount === 0;
  const isReading = !!account && !home && homesQuery.isPending;
  useEffect(() => {
    // The other tabs must not show the previous home until this one has been read.
    if (store.getState().tamvelo.homeCurrentNetwork !== home) setTabsHome(home && isEmpty ? home : null);
  }, [home, isEmpty]);

  useEffect(() => {
    // Loads its code while the homes are read.
    if (account) void overview.preload().catch(() => {});
  }, [account]);

  const onUser = () => {
    trackEvent(eventRecords.evClickUserCenter);
    if (account) navigate('UserCenter');
    else void signIn('我的');
  };
  const refresh = async () => {
    setPulled(true);
    await homesQuery.refetch();
    setPulled(false);
  };

  /**
   * Returns what to show while the home is being read, or why it can't be shown: the login has expired, the cloud
   * doesn't have the home, or the homes couldn't be read. Otherwise returns undefined.
   */
  const renderPlaceholder = () => {
    if (isReading) {
      return (
        <>
          <Skeleton kind="block" />
          <Skeleton rows={4} />
        </>
      );
    }
    if (!account && getOwner()) {
      const t = I18n.t;
      return (
        <Empty
          icon="account"
          title={t('cloudCommon.sessionNotValid')}
          action={t('NetInfoDetail.goLogin')}
          onAction={onUser}
        />
      );
    }
    if (home && !isInCloud(home)) return <NotReached home={home} />;
    if (!home && homesQuery.error) {
      return (
        <>
          <RepeaterAway />
          <Failure title={I18n.t('home.notRead')} error={homesQuery.error} onRetry={refresh} />
        </>
      );
    }
    return undefined;
  };
  const placeholder = renderPlaceholder();
  const title = home?.networkName ?? (isReading ? lastName : undefined);
  return (
    <View testID="first-screen" style={styles.page}>
      {home && !isEmpty && isInCloud(home) ? (
        <HomePage
          key={home.lnid}
          home={home}
          userName={userName ?? ''}
          onUser={onUser}
          onChoose={() => setShowNetworkList(true)}
          onRefresh={homesQuery.refetch}
        />
      ) : (
        <>
          <HomeHeader
            userName={userName}
            onUser={onUser}
            title={title ?? getAppName()}
            text={title ? undefined : I18n.t('project.homeTips', { appName: getAppName() })}
            onChoose={home && (() => setShowNetworkList(true))}
          />
          {placeholder ? (
            <ScrollView
              contentContainerStyle={[styles.waiting, pageColumn()]}
              refreshControl={<RefreshControl refreshing={isPulled} onRefresh={() => void refresh()} />}
            >
              {placeholder}
            </ScrollView>
          ) : (
            <NoHome
              isPulled={isPulled}
              onRefresh={account ? () => void refresh() : undefined}
              onSignIn={account ? undefined : onUser}
              onAdd={() => void gotoCreateNet(home)}
              note={account && !home ? explainOtherNetworks() : undefined}
            />
          )}
        </>
      )}
      {isShowNetworkList ? (
        <HomeChooser
          isOpen
          homes={homes}
          current={home}
          onClose={() => setShowNetworkList(false)}
          onChoose={(chosenNetwork: (typeof homes)[number]) => {
            setShowNetworkList(false);
            chooseHome(chosenNetwork);
          }}
        />
      ) : null}
      {mayOffer ? (
        <>
          <UpdateOffer />
          <NewRouterOffer
            key={`${account} ${returnCount}`}
            emptyHome={home && isEmpty && !isLookOnly(home) ? home : undefined}
          />
        </>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.bg1 },
  waiting: { padding: space.l, gap: space.m },
});
