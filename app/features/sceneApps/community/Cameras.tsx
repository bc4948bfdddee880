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

/** A line of the list: a camera, or an area without any. `part`: the part of the area that has the camera. */
type CameraEntry = { areaIndex: number; part?: string; camera?: CommunityDevice; isFirst: boolean; isLast: boolean };

/** Lists an area's cameras: those in its parts, then the others. An area without cameras has one empty line. */
const entriesOf = ({ classifyData, unClassifyData }: CommunityMonitorArea, areaIndex: number): CameraEntry[] => {
  const camerasInParts = classifyData.flatMap(({ area: part, data }) => data.map((camera) => ({ part, camera })));
  const otherCameras = unClassifyData.map((camera) => ({ camera }));
  const cameras = [...camerasInParts, ...otherCameras];
  if (!cameras.length) return [{ areaIndex, isFirst: true, isLast: true }];
  return cameras.map((entry, index) => ({
    ...entry,
    areaIndex,
    isFirst: index === 0,
    isLast: index === cameras.length - 1,
  }));
};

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
      lineStyle={isFirst && styles.firstEntry}
    />
  );
};

/**
 * Lists the cameras of all areas. The strip at the foot marks the area in sight, and scrolls to the one that the user
 * chooses.
 */
export function Cameras({ network, top, onDevice }: KindProps) {
  const { query, areas } = useAreas(network, 'monitor', getSmartCommunityMonitorInfo);
  const entries = useMemo(() => areas.flatMap(entriesOf), [areas]);
  const list = useRef<FlashListRef<CameraEntry>>(null);
  const [chosenIndex, setChosenIndex] = useState(0);
  /** The area that the list is scrolling to. */
  const scrollTarget = useRef<number>(undefined);
  if (!areas.length) {
    return (
      <AreaPage query={query} top={top}>
        {() => null}
      </AreaPage>
    );
  }
  const scrollTo = (index: number) => {
    setChosenIndex(index);
    scrollTarget.current = index;
    const firstIndex = entries.findIndex(({ areaIndex }) => areaIndex === index);
    void list.current?.scrollToIndex({ index: firstIndex, animated: true });
  };
  const updateChosen = (visibleAreas: number[]) => {
    const isScrolling = scrollTarget.current !== undefined && !visibleAreas.includes(scrollTarget.current);
    if (isScrolling) return;
    scrollTarget.current = undefined;
    // The chosen area stays chosen while it is in sight.
    setChosenIndex((current) => (visibleAreas.includes(current) ? current : (visibleAreas[0] ?? current)));
  };
  return (
    <Screen
      top={top}
      scroll={false}
      foot={<AreaStrip areas={areas.map(({ area }) => area)} chosenIndex={chosenIndex} onChoose={scrollTo} />}
    >
      <LongList
        ref={list}
        data={entries}
        keyExtractor={({ areaIndex, camera }, index) => `${areaIndex} ${camera?.id ?? index}`}
        contentContainerStyle={styles.page}
        refreshing={query.isRefetching}
        onRefresh={() => void query.refetch()}
        onScrollBeginDrag={() => {
          scrollTarget.current = undefined;
        }}
        onViewableItemsChanged={({ viewableItems }) => updateChosen(viewableItems.map(({ item }) => item.areaIndex))}
        ListHeaderComponent={
          query.error ? (
            <View style={styles.above}>
              <StaleNotice error={query.error} onRetry={query.refetch} />
            </View>
          ) : null
        }
        renderItem={({ item: { areaIndex, part, camera, isFirst, isLast } }) => (
          <View
            style={[
              styles.line,
              isFirst && styles.first,
              isLast && styles.last,
              isFirst && areaIndex > 0 && styles.next,
            ]}
          >
            {isFirst ? <RowsTitle text={areas[areaIndex]?.area || '--'} /> : null}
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
  firstEntry: { borderTopWidth: 0 },
  empty: { height: 14 },
  last: { borderBottomLeftRadius: radius.card, borderBottomRightRadius: radius.card },
});
