import { type ReactElement, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';
import { FeedbackLine } from '../shared/FeedbackLine';
import { isLookOnly, LookOnly } from '../shared/LookOnly';
import { RouterNotice } from '../shared/RouterNotice';
import { requireOnlineRouter, routerTroubleOf } from '../shared/routerTrouble';
import { ChildGuard } from './ChildGuard';
import { openScene } from './openScene';
import { SceneTile } from './SceneTile';
import { SCENE_ITEM_LIST, type SceneKey } from './sceneItems';
import { useSceneStates } from './useSceneStates';

type Props = { network: NetworkRecord; top: ReactElement };

/**
 * Shows the items of the family tab, such as the guest Wi-Fi, and whether each is on; above them, what the children's
 * devices may do now. A tap opens an item's page, or reads its state again if that has failed.
 */
export function SceneItemList({ network, top }: Props) {
  const { states, groups, staList, homeError, error, isRefetching, refetch } = useSceneStates(network);
  // Shows progress only after a pull, not when the user returns to the tab.
  const [isPulled, setPulled] = useState(false);
  useEffect(() => {
    if (!isRefetching) setPulled(false);
  }, [isRefetching]);
  const { totalCount, onlineCount } = countProductTypeNum(network.productTypeCountList);
  const openOrRetry = (key: SceneKey) => {
    // Without a router, there is nothing to set up: tells the user so. A router that is offline gets the change later.
    if (!totalCount) return void requireOnlineRouter(network);
    if (states[key].isFailed) refetch();
    else openScene(key, { network, groups, staList });
  };
  // Without a router, nothing can be read. That is no failure to show.
  const shownStateOf = (key: SceneKey) => (totalCount || states[key].isOpen ? states[key] : { isOpen: false });
  const isRouterAway = !homeError && !!routerTroubleOf(network);
  return (
    <Screen
      top={top}
      refreshing={isPulled && isRefetching}
      onRefresh={() => {
        setPulled(true);
        refetch();
      }}
    >
      <LookOnly network={network} />
      {isRouterAway ? <RouterNotice network={network} /> : null}
      {error && !isRouterAway ? <StaleNotice error={error} onRetry={refetch} /> : null}
      <ChildGuard
        network={network}
        clients={(staList ?? []).filter(({ isConfigAcl }) => isConfigAcl)}
        onOpen={(client) => openScene('online_guard', { network, staList, client })}
      />
      <View style={styles.grid}>
        {SCENE_ITEM_LIST.map((item, index) => (
          <SceneTile
            key={item.key}
            {...{ item, network, staList }}
            isOffline={!onlineCount || isLookOnly(network)}
            isWide={!index}
            state={shownStateOf(item.key)}
            onPress={() => openOrRetry(item.key)}
          />
        ))}
      </View>
      <FeedbackLine text={I18n.t('scene.feedback')} source="场景" />
    </Screen>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -space.m / 2 },
});
