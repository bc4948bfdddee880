import type { ReactElement, ReactNode } from 'react';
import { RefreshControl, ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { Colors } from '#/core/constants/Colors';
import { pageColumn, useWholeWindow } from '../pageWidth';
import { hairline, space } from '../theme';
import { FaultyFieldsContext, LockContext, ReadOnlyContext } from './fieldContext';
import { KeyboardRoom } from './KeyboardRoom';
import { WithLateNotices } from './LateNotice';
import { useFaultyFields } from './useFaultyFields';
import { useInsets } from './useInsets';
import { usePull } from './usePull';

type Props = {
  /** Stays below the header while the page scrolls: tabs, a search field, the steps of a wizard. */
  top?: ReactNode;
  /** The main button at the foot, or several side by side. */
  foot?: ReactElement | ReactElement[];
  /** The one floating button. */
  float?: ReactNode;
  /** False: the page holds a list that scrolls itself. */
  scroll?: boolean;
  /** Locks the controls while the page is saving, because changes would be lost when it closes. */
  isLocked?: boolean;
  /** The user may only look: the controls are fixed for good. `top` and `foot` aren't. */
  isReadOnly?: boolean;
  refreshing?: boolean;
  onRefresh?: () => void;
  /** For cards in `Columns`. Set `wide` in the header, too. */
  wide?: boolean;
  /** Centres the content of a page that says only one thing. */
  centred?: boolean;
  /** Of the page's content. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/**
 * The frame of every screen below its header: a part that stays at the top, the content, which scrolls unless `scroll`
 * is false, buttons at the foot, and a button that floats above the content (`float`). While `isLocked`, or if the
 * page `isReadOnly`, the content can't be changed.
 */
export function Screen({
  top,
  foot,
  float,
  scroll = true,
  isLocked = false,
  isReadOnly = false,
  refreshing,
  onRefresh,
  wide,
  centred,
  style,
  children,
}: Props) {
  const insets = useInsets();
  const pull = usePull(refreshing, onRefresh);
  const { scroll: view, faultyFields } = useFaultyFields();
  useWholeWindow();
  const column = pageColumn(wide);
  const content = (
    <ReadOnlyContext.Provider value={isReadOnly}>
      <LockContext.Provider value={isLocked || isReadOnly}>{children}</LockContext.Provider>
    </ReadOnlyContext.Provider>
  );
  /** What the phone's own buttons cover of the page. Below a foot, they cover only that. */
  const coveredHeight = foot ? 0 : insets.bottom;
  return (
    <FaultyFieldsContext.Provider value={faultyFields}>
      <KeyboardRoom style={styles.page}>
        {top ? (
          <View style={styles.bar}>
            <View style={[styles.top, column]}>{top}</View>
          </View>
        ) : null}
        <WithLateNotices wide={wide} coveredHeight={coveredHeight}>
          {scroll ? (
            <ScrollView
              ref={view}
              style={styles.fill}
              contentContainerStyle={[
                styles.content,
                column,
                centred && styles.centred,
                { paddingBottom: space.l + coveredHeight + (float ? 72 : 0) },
                style,
              ]}
              keyboardShouldPersistTaps="handled"
              refreshControl={onRefresh && <RefreshControl {...pull} />}
            >
              {content}
            </ScrollView>
          ) : (
            <SafeAreaInsetsContext.Provider value={{ ...insets, bottom: coveredHeight }}>
              <View style={[styles.fill, column, style]}>{content}</View>
            </SafeAreaInsetsContext.Provider>
          )}
        </WithLateNotices>
        {float ? (
          <View style={[styles.over, { bottom: space.xl + coveredHeight }]}>
            <View style={[styles.float, column]}>{float}</View>
          </View>
        ) : null}
        {foot ? (
          <View style={[hairline, styles.bar]}>
            <View style={[styles.foot, column, { paddingBottom: Math.max(insets.bottom, space.l) }]}>
              {[foot].flat().map((button, index) => (
                <View key={button.key ?? index} style={styles.share}>
                  {button}
                </View>
              ))}
            </View>
          </View>
        ) : null}
      </KeyboardRoom>
    </FaultyFieldsContext.Provider>
  );
}

const styles = StyleSheet.create({
  page: { backgroundColor: Colors.bg1 },
  fill: { flex: 1 },
  bar: { backgroundColor: Colors.bg3 },
  top: { paddingHorizontal: space.l },
  content: { flexGrow: 1, padding: space.l, gap: space.m },
  centred: { justifyContent: 'center' },
  over: { position: 'absolute', left: 0, right: 0, pointerEvents: 'box-none' },
  float: { alignItems: 'flex-end', paddingHorizontal: space.l, pointerEvents: 'box-none' },
  foot: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.l,
    paddingTop: space.l,
  },
  share: { flex: 1 },
});
