import { useEffect, useRef } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { useIsInFront } from '#/core/inFront';
import { back, navigate, type ScreenProps, setParams, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { NetworkView } from '../scene/programmes/NetworkView';
import { Rating } from '../scene/programmes/Rating';
import { SceneProgramTab } from '../scene/programmes/SceneProgramTab';
import { NetworkTools } from '../toolbox/NetworkTools';
import { DefaultWifiCheck, hasFactoryWifi } from '../widgets/DefaultWifiCheck';
import { NetInfoWarn } from '../widgets/NetInfoWarn';
import { WebTunnel } from '../widgets/WebTunnel';
import { askToHandOver, isForItsOwner } from './askToHandOver';
import { useLeaveIfGone } from './leaveIfGone';
import { useNetworkState, useRenewal } from './networkState';
import { updateApplyStatus } from './programs';
import { readAnew } from './readNetwork';
import { SceneChoices } from './SceneChoices';
import { ScenePrograms } from './ScenePrograms';
import { SeveralFamilies } from './SeveralFamilies';
import { useToolAfterSwitchover } from './useToolAfterSwitchover';

type PageProps = ScreenProps<
  | 'NetInfoDetailTabs'
  | 'InternetTabSmart'
  | 'NetInfoDetailTabsLocal'
  | 'NetInfoDetailTabsNimboOld'
  | 'NetInfoDetailTabsLocalOld'
>;

/** Leads back to the home page, or one step back if the page was opened so. */
export const leavePage = ({ key, params: { isGotoHome = true } }: PageProps['route']) =>
  isGotoHome ? navigate('HomeTabs') : back({ key });

/**
 * Shows a network's devices, its state and its tools, and leaves the page if the network is gone. May ask the user to
 * change the factory Wi-Fi, or to hand the network over to its owner. `isEarlier`: the earlier form of the page, which
 * doesn't know the kind of place (a hotel, an office) and what is set up for it.
 */
export function NetworkPage({ route, isEarlier = false }: PageProps & { isEarlier?: boolean }) {
  const t = I18n.t;
  const { network, fromNimbo, isShareProject, tool } = route.params;
  // All routes of the page take the same parameters.
  const pageRoute = route as ScreenProps<'NetInfoDetailTabs'>['route'];
  const { query, storedCounts, counts, isRestarting } = useNetworkState(network, fromNimbo);
  const { isFetching, error } = query;
  useRenewal(network, fromNimbo);
  const renew = () => void readAnew(network);

  const leave = () => leavePage(route);
  useBackButton(leave);
  useHeader({
    title: network.networkName || t('domain.networkDetailPage'),
    note: t(fromNimbo ? 'NetInfoDetail.throughCloud' : 'NetInfoDetail.onSite'),
    onBack: leave,
    wide: true,
    right: { label: t('common.refreshing'), icon: 'shuaxing_new', onPress: renew },
  });

  useLeaveIfGone(network, fromNimbo, error, leave);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the route changes with its parameters
  useEffect(() => {
    setParams(pageRoute, { onRefreshFunc: renew, loadData: (update) => updateApplyStatus(network, update) });
  }, []);

  // The devices are known before the Wi-Fis are.
  const isRead = !!counts && !isFetching;
  const isInFront = useIsInFront();
  const wasOffered = useRef(false);
  const offerToOwner = () => {
    if (wasOffered.current) return;
    wasOffered.current = true;
    if (fromNimbo && !isEarlier && isForItsOwner(network)) askToHandOver(network);
  };
  // A network with its factory Wi-Fi isn't ready yet. If the user can change that now, he is asked about it first.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => {
    if (isRead && isInFront && !hasFactoryWifi(network)) offerToOwner();
  }, [isRead, isInFront]);

  useToolAfterSwitchover(tool, isRead, () => setParams(pageRoute, { tool: undefined }));

  const target = { network, fromNimbo };
  // Before the devices are first read, what stands below them would only be pushed down.
  const hasDrawing = !!storedCounts || query.isFetched;
  const tools = hasDrawing ? <NetworkTools {...target} isEarlier={isEarlier} time={query.dataUpdatedAt} /> : null;
  const rating = hasDrawing ? <Rating network={network} /> : null;
  return (
    <Screen wide refreshing={query.isRefetching && !isRestarting} onRefresh={renew}>
      {isEarlier ? <SeveralFamilies network={network} fromNimbo={fromNimbo} /> : <ScenePrograms network={network} />}
      <NetInfoWarn {...target} />
      {isEarlier ? (
        <NetworkView {...target} tools={tools} rating={rating} />
      ) : (
        <SceneProgramTab {...target} tools={tools} rating={rating} asksForScene={fromNimbo && !isShareProject} />
      )}
      <DefaultWifiCheck {...target} onLater={offerToOwner} />
      <WebTunnel {...target} />
      {isEarlier ? null : <SceneChoices {...target} />}
    </Screen>
  );
}
