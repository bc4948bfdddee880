import { useScrollToTop } from '@react-navigation/native';
import type { FlashListRef } from '@shopify/flash-list';
import { type ReactNode, useEffect, useRef } from 'react';
import { type ScrollViewProps, StyleSheet, View } from 'react-native';
import { useColumnWidth } from '#/components/pageWidth';
import { LongList } from '#/components/screen/LongList';
import { space } from '#/components/theme';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ListEnd } from './ListEnd';
import { openProject } from './openProject';
import { ProjectItem } from './ProjectItem';
import { closeRowMenu } from './RowMenu';
import { SearchEverywhere } from './SearchEverywhere';
import { showActions } from './showActions';
import { ToolBar } from './ToolBar';
import { withRecord } from './withRecord';

const lnidOf = ({ lnid }: NetworkRecord) => lnid;

const open = withRecord(openProject);
const more = withRecord(showActions);

const renderItem = ({ item, extraData = 0 }: { item: NetworkRecord; extraData?: number }) => (
  <ProjectItem item={item} version={extraData} onItemPressed={open} onMore={more} />
);

/** The same, in one of two columns. */
const renderHalf = (row: { item: NetworkRecord; index: number; extraData?: number }) => (
  <View style={row.index % 2 ? styles.right : styles.left}>{renderItem(row)}</View>
);

type Props = Pick<ScrollViewProps, 'onScroll' | 'refreshControl'> & {
  head: ReactNode;
  projects: NetworkRecord[];
  /** False while projects are still missing: the list then has no end yet. */
  isWhole: boolean;
  /** Changes whenever the records, which change in place, may have changed. */
  version: number;
  /** What the user searches for. */
  typed: string;
  /** When it changes, the list scrolls to its top. */
  choice: unknown;
};

/**
 * Lists projects below the notices and tools, on wide screens in two columns. While the user searches, it has no tools,
 * and at its end he can search everywhere.
 */
export function ProjectList({ head, projects, isWhole, version, typed, choice, onScroll, refreshControl }: Props) {
  const list = useRef<FlashListRef<NetworkRecord>>(null);
  const isWide = !!useColumnWidth();
  useScrollToTop(list);
  // After another choice of projects, by tab, search or filter, the list begins at its top.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the change that counts
  useEffect(() => list.current?.scrollToOffset({ offset: 0, animated: false }), [choice]);
  return (
    <LongList
      ref={list}
      data={projects}
      extraData={version}
      keyExtractor={lnidOf}
      numColumns={isWide ? 2 : 1}
      renderItem={isWide ? renderHalf : renderItem}
      ListHeaderComponent={
        <>
          {head}
          {typed ? <View style={styles.gap} /> : <ToolBar />}
        </>
      }
      ListFooterComponent={
        typed ? (
          <View style={styles.onward}>
            <SearchEverywhere typed={typed} />
          </View>
        ) : isWhole ? (
          <ListEnd projects={projects} version={version} />
        ) : null
      }
      contentContainerStyle={styles.list}
      refreshControl={refreshControl}
      onScroll={(event) => {
        closeRowMenu();
        onScroll?.(event);
      }}
    />
  );
}

const styles = StyleSheet.create({
  // Cards have the page's margin on both sides.
  left: { marginRight: space.m / 2 - space.l },
  right: { marginLeft: space.m / 2 - space.l },
  gap: { height: space.m },
  onward: { paddingHorizontal: space.l },
  list: { paddingBottom: 72 },
});
