import type { FlashListRef } from '@shopify/flash-list';
import { useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { LongList } from '#/components/screen/LongList';
import { Row } from '#/components/screen/Row';
import { RowsTitle } from '#/components/screen/RowsTitle';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { radius, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { type CommunityMonitorArea, getSmartCommunityMonitorInfo } from '#/services/cloud/communityAreas';
import type { CommunityDevice } from '#/services/cloud/smartCommunity';
import { AreaPage } from './AreaPage';
import { AreaStrip } from './AreaStrip';
import type { KindProps } from './CommunityItemList';
import { deviceState } from './deviceState';
import { useAreas } from './useAreas';

/** One camera, or an area without any. */
type Line = { at: number; part?: string; camera?: CommunityDevice; isFirst: boolean; isLast: boolean };

/** Lists for each area the cameras in its parts, then the others. */
const linesOf = (areas: CommunityMonitorArea[]): Line[] =>
  areas.flatMap(({ classifyData, unClassifyData }, index) => {
    const inParts = classifyData.flatMap(({ area: part, data }) => data.map((camera) => ({ part, camera })));
    const cameras = [...inParts, ...unClassifyData.map((camera) => ({ camera }))];
    return (cameras.length ? cameras : [{}]).map((one, i) => ({
      ...one,
      at: index,
      isFirst: !i,
      isLast: i >= cameras.length - 1,
    }));
  });

type RowProps = { camera: CommunityDevice; part?: string; isFirst: boolean; onPress: () => void };

const CameraRow = ({ camera, part, isFirst, onPress }: RowProps) => {
  const { tone, name } = deviceState(camera);
  return (
    <Row
      icon="camera1"
      title={camera.deviceName ?? ''}
      note={part || undefined}
      right={<StatusBadge text={name} tone={tone} />}
      onPress={onPress}
      lineStyle={isFirst && styles.firstLine}
    />
  );
};

/** The cameras of all areas. The strip at the foot scrolls to an area. */
export function Cameras({ network, top, onDevice }: KindProps) {
  const { query, areas } = useAreas(network, 'monitor', getSmartCommunityMonitorInfo);
  const lines = useMemo(() => linesOf(areas), [areas]);
  const list = useRef<FlashListRef<Line>>(null);
  const [chosen, setChosen] = useState(0);
  /** The area that the list is scrolling to. */
  const scrollTarget = useRef<number>(undefined);
  if (!areas.length) {
    return (
      <AreaPage query={query} top={top}>
        {() => null}
      </AreaPage>
    );
  }
  const choose = (area: number) => {
    setChosen(area);
    scrollTarget.current = area;
    void list.current?.scrollToIndex({ index: lines.findIndex(({ at }) => at === area), animated: true });
  };
  const updateChosen = (seen: number[]) => {
    if (scrollTarget.current !== undefined && !seen.includes(scrollTarget.current)) return;
    scrollTarget.current = undefined;
    // The chosen area stays chosen while it is in sight.
    setChosen((now) => (seen.includes(now) ? now : (seen[0] ?? now)));
  };
  return (
    <Screen
      top={top}
      scroll={false}
      foot={<AreaStrip areas={areas.map(({ area }) => area)} chosen={chosen} onChoose={choose} />}
    >
      <LongList
        ref={list}
        data={lines}
        keyExtractor={({ at, camera }, index) => `${at} ${camera?.id ?? index}`}
        contentContainerStyle={styles.page}
        refreshing={query.isRefetching}
        onRefresh={() => void query.refetch()}
        onScrollBeginDrag={() => {
          scrollTarget.current = undefined;
        }}
        onViewableItemsChanged={({ viewableItems }) => updateChosen(viewableItems.map(({ item }) => item.at))}
        ListHeaderComponent={
          query.error ? (
            <View style={styles.above}>
              <StaleNotice error={query.error} onRetry={query.refetch} />
            </View>
          ) : null
        }
        renderItem={({ item: { at, part, camera, isFirst, isLast } }) => (
          <View style={[styles.line, isFirst && styles.first, isLast && styles.last, isFirst && at > 0 && styles.next]}>
            {isFirst ? <RowsTitle text={areas[at]?.area || '--'} /> : null}
            {camera ? (
              <CameraRow camera={camera} part={part} isFirst={isFirst} onPress={() => onDevice(camera)} />
            ) : (
              <View style={styles.empty} />
            )}
          </View>
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l },
  above: { paddingBottom: space.m },
  next: { marginTop: space.m },
  // The card of an area, drawn in pieces.
  line: { backgroundColor: Colors.bg3, overflow: 'hidden' },
  first: { borderTopLeftRadius: radius.card, borderTopRightRadius: radius.card },
  firstLine: { borderTopWidth: 0 },
  empty: { height: 14 },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card },
});
