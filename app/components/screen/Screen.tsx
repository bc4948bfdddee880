import type { ReactElement, ReactNode } from 'react';
import { RefreshControl, ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { hairline, space } from '../theme';
import { KeyboardRoom } from './KeyboardRoom';
import { useInsets } from './useInsets';

type Props = {
  /** What stays under the header while the page moves: tabs, a search field, the steps of a wizard. */
  top?: ReactNode;
  /** The main button, alone at the foot; a list of buttons stands side by side. */
  foot?: ReactElement | ReactElement[];
  /** The one floating button. */
  float?: ReactNode;
  /** False: the page holds a list that moves by itself. */
  scroll?: boolean;
  refreshing?: boolean;
  onRefresh?: () => void;
  /** Of the page's content. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** The frame of every screen below its header. */
export function Screen({ top, foot, float, scroll = true, refreshing = false, onRefresh, style, children }: Props) {
  const insets = useInsets();
  const below = foot ? 0 : insets.bottom;
  return (
    <KeyboardRoom style={styles.page}>
      {top ? <View style={styles.top}>{top}</View> : null}
      {scroll ? (
        <ScrollView
          style={styles.fill}
          contentContainerStyle={[styles.content, { paddingBottom: space.l + below + (float ? 72 : 0) }, style]}
          keyboardShouldPersistTaps="handled"
          refreshControl={onRefresh && <RefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
        >
          {children}
        </ScrollView>
      ) : (
        <View style={[styles.fill, style]}>{children}</View>
      )}
      {float ? <View style={[styles.float, { bottom: space.xl + below }]}>{float}</View> : null}
      {foot ? (
        <View style={[styles.foot, { paddingBottom: Math.max(insets.bottom, space.l) }]}>
          {[foot].flat().map((button, at) => (
            <View key={button.key ?? at} style={styles.share}>
              {button}
            </View>
          ))}
        </View>
      ) : null}
    </KeyboardRoom>
  );
}

const styles = StyleSheet.create({
  page: { backgroundColor: Colors.bg1 },
  fill: { flex: 1 },
  top: { backgroundColor: Colors.bg3, paddingHorizontal: space.l },
  content: { flexGrow: 1, padding: space.l, gap: space.m },
  float: { position: 'absolute', right: space.l },
  foot: {
    ...hairline,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.l,
    paddingTop: space.l,
    backgroundColor: Colors.bg3,
  },
  share: { flex: 1 },
});
