import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { refuse } from '#/components/overlay/refuse';
import { pageColumn } from '#/components/pageWidth';
import { Failure } from '#/components/screen/Failure';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import type { Rate } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readRates } from '../homes/readRates';
import { homeKey, REFRESH_INTERVAL_MS, useHomeState } from '../homes/useHomeState';
import { HomeHeader } from './HomeHeader';
import { homeStatusOf } from './homeStatusOf';
import { overview as HomeOverview } from './overview';

/** Loads the overview's code while the cloud is asked. Returns whether it is there. */
const useOverviewCode = () => {
  const [isOverviewLoaded, setOverviewLoaded] = useState(false);
  useEffect(() => {
    const showOverview = () => setOverviewLoaded(true);
    HomeOverview.preload().then(showOverview, showOverview);
  }, []);
  return isOverviewLoaded;
};

type Props = {
  home: NetworkRecord;
  userName: string;
  onUser: () => void;
  onChoose: () => void;
  /** Reads the list of homes again. */
  onRefresh: () => Promise<unknown>;
};

/**
 * Shows a home: its state and traffic at the top, its routers and clients below, or why they could not be read. Tells
 * the user if he may only look at it. Each home needs its own `key`.
 */
export function HomePage({ home, userName, onUser, onChoose, onRefresh }: Props) {
  const state = useHomeState(home);
  const { mainDeviceSn: mainSn = '' } = home;
  const readTraffic = async () => (mainSn ? { rate: await readRates(home, mainSn) } : {});
  const rates = useRead<{ rate?: Rate }>(homeKey(home, 'rates', mainSn), readTraffic, REFRESH_INTERVAL_MS);
  const isOverviewLoaded = useOverviewCode();
  const [refreshCount, setRefreshCount] = useState(0);
  const [isPulled, setPulled] = useState(false);
  const isReadOnly = !!state.data?.isReadOnly;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each refresh tells the user again
  useEffect(() => {
    if (isReadOnly) refuse(I18n.t('projectV2.onlyReadSharedProject'));
  }, [isReadOnly, refreshCount]);

  const refresh = async () => {
    setPulled(true);
    const renew = (...queryKey: string[]) => queryClient.invalidateQueries({ queryKey });
    await Promise.all([onRefresh(), renew('home', home.lnid), renew('homeTopology', home.lnid)]);
    setPulled(false);
    setRefreshCount((count) => count + 1);
  };
  return (
    <>
      <HomeHeader
        userName={userName}
        onUser={onUser}
        home={home}
        title={home.networkName ?? ''}
        status={homeStatusOf(home, state)}
        rates={state.isError ? undefined : rates.data?.rate}
        onChoose={onChoose}
      />
      {isOverviewLoaded && home.masterList ? (
        <HomeOverview home={home} error={state.error} isPulled={isPulled} onRefresh={() => void refresh()} />
      ) : (
        <ScrollView contentContainerStyle={[styles.waiting, pageColumn()]}>
          {state.isError && !state.isFetching ? (
            <Failure title={I18n.t('home.notRead')} error={state.error} onRetry={() => void refresh()} />
          ) : (
            <>
              <Skeleton kind="block" />
              <Skeleton rows={4} />
            </>
          )}
        </ScrollView>
      )}
    </>
  );
}

const styles = StyleSheet.create({ waiting: { padding: space.l, gap: space.m } });
