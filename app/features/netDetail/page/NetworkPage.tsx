/*
 * Puts together the page of one network for several routes, through the cloud or on site, with or
 * without its scene programmes. useNetworkState supplies what is known of the network, and the
 * parts below take the same record and the same flag. Pulling down, the button in the header and
 * the function left in the route's parameters all start the same reading with readAnew. When the
 * first reading is complete, the page may ask once whether the network should be handed over.
 */
import { memo, useEffect, useRef } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { back, navigate, type ScreenProps, setParams, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { buildTopoOldDataFromLayers } from '#/model/topology/topoInfo';
import { BaseView } from '../scene/BaseView';
import { Rating } from '../scene/Rating';
import { SceneProgramTab } from '../scene/SceneProgramTab';
import { ToolboxMenu } from '../toolbox/ToolboxMenu';
import { DefaultWifiCheck, hasFactoryWifi } from '../widgets/DefaultWifiCheck';
import type { DetailWidgetProps } from '../widgets/DetailWidgetProps';
import { NetInfoWarn } from '../widgets/NetInfoWarn';
import { askToHandOver, isForItsOwner } from './askToHandOver';
import { useNetworkState, useRenewal } from './networkState';
import { updateApplyStatus } from './programs';
import { readAnew } from './readNetwork';
import { SceneChoices } from './SceneChoices';
import { ScenePrograms } from './ScenePrograms';
import { SeveralFamilies } from './SeveralFamilies';

type PageProps = ScreenProps<
  | 'NetInfoDetailTabs'
  | 'InternetTabSmart'
  | 'NetInfoDetailTabsLocal'
  | 'NetInfoDetailTabsNimboOld'
  | 'NetInfoDetailTabsLocalOld'
>;

/**
 * A route that says nothing about it leads home. Only an explicit false goes back from the page
 * with this key.
 */
export const leavePage = ({ key, params: { isGotoHome = true } }: PageProps['route']) =>
  isGotoHome ? navigate('HomeTabs') : back({ key });

/** Forty tiles, which are drawn anew only when the network was read anew: `time` tells. */
const Tools = memo(({ network, fromNimbo, isEarlier }: DetailWidgetProps & { time: number; isEarlier: boolean }) => (
  <ToolboxMenu
    network={network}
    fromNimbo={fromNimbo}
    isEarlier={isEarlier}
    updateApplyStatus={updateApplyStatus}
    reState={{ topoType: network.topoType, topoInfo: buildTopoOldDataFromLayers(network, fromNimbo) }}
  />
));

/** How a network is, and what can be done about it. `isEarlier`: without its scene and programmes. */
export function NetworkPage({ route, isEarlier = false }: PageProps & { isEarlier?: boolean }) {
  const t = I18n.t;
  const { network, fromNimbo, isShareProject } = route.params;
  const { read, known, counts, isRestarting } = useNetworkState(network, fromNimbo);
  const { isFetching } = read;
  useRenewal(network, fromNimbo);
  const renew = () => void readAnew(network);

  // The phone's back button and the arrow in the header share this, so both lead to the same
  // place.
  const leave = () => leavePage(route);
  useBackButton(leave);
  useHeader({
    title: network.networkName || t('domain.networkDetailPage'),
    subtitle: t(fromNimbo ? 'NetInfoDetail.throughCloud' : 'NetInfoDetail.onSite'),
    onBack: leave,
    right: { label: t('common.refreshing'), icon: 'shuaxing_new', onPress: renew },
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the route changes with its parameters
  useEffect(() => {
    // Other code that holds the route can renew the page through these. They are set on mounting
    // only, so they keep the record of the first render.
    const own = { onRefreshFunc: renew, loadData: updateApplyStatus };
    setParams(route as ScreenProps<'NetInfoDetailTabs'>['route'], own);
  }, []);

  // The devices are known before the Wi-Fis are.
  const isRead = !!counts && !isFetching;
  // isRead turns false and true again with each refresh, and this ref keeps the question from
  // coming back. It is not state, as nothing drawn depends on it.
  const isAsked = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit
  useEffect(() => {
    if (!isRead || isAsked.current) return;
    // Set before the conditions are looked at: a network that doesn't qualify after its first
    // complete reading is not asked about later in the visit either.
    isAsked.current = true;
    if (fromNimbo && !isEarlier && isForItsOwner(network) && !hasFactoryWifi(network)) askToHandOver(network);
  }, [isRead]);

  // What stands below would only be pushed down.
  const isShown = !!known || !isFetching;
  // This object is new with each render, but it is spread into props, so the memo of Tools
  // compares the record and the flag themselves. A reading that fills the same record would go
  // unnoticed there without `time`.
  const given = { network, fromNimbo };
  return (
    <Screen refreshing={read.isRefetching && !isRestarting} onRefresh={renew}>
      {isEarlier ? <SeveralFamilies network={network} fromNimbo={fromNimbo} /> : <ScenePrograms network={network} />}
      <NetInfoWarn {...given} />
      {isEarlier ? <BaseView {...given} /> : <SceneProgramTab {...given} asksForScene={fromNimbo && !isShareProject} />}
      {isShown ? <Tools {...given} isEarlier={isEarlier} time={read.dataUpdatedAt} /> : null}
      {isShown ? <Rating network={network} /> : null}
      <DefaultWifiCheck {...given} />
      {isEarlier ? null : <SceneChoices {...given} />}
    </Screen>
  );
}
