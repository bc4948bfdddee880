import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useWholeWindow } from '#/components/pageWidth';
import { Colors } from '#/core/constants/Colors';
import { paintStatusBar } from '#/core/helpers/statusBar';
import { useIsInFront } from '#/core/inFront';
import { lazyScreen } from '#/core/lazyScreen';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { queryClient } from '#/core/useRead';
import { UpdateOffer } from '#/features/projectHome';
import { isLookOnly } from '../shared/LookOnly';
import { signIn } from './add/addRouter';
import { chooseHome, useCurrentHome } from './homes/currentHome';
import { isInCloud } from './homes/readHomes';
import { setTabsHome } from './homes/useHomeState';
import { useHomes } from './homes/useHomes';
import { useSharingEnded } from './homes/useSharingEnded';
import { useUser } from './homes/useUser';
import { HomePage } from './page/HomePage';
import { overview } from './page/overview';
import { useAppState } from './page/useAppState';
import { WithoutHome } from './page/WithoutHome';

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
        <WithoutHome
          {...{ account, userName, home, lastName, homesQuery, onUser }}
          onChoose={() => setShowNetworkList(true)}
        />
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

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.bg1 } });
