/*
 * Draws a frame around its children and lays a corner triangle over them, made of borders alone.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { radius } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

/** Marks the report's picture with a small triangle. */
export const ChosenPicture = ({ children }: { children: ReactNode }) => (
  <View style={styles.frame}>
    {children}
    <View style={styles.mark} />
  </View>
);

/**
 * The mark has no width or height, so its left and bottom borders meet along a diagonal. Only the
 * bottom one has a colour, which leaves a triangle in the lower right corner.
 */
const MARK_SIZE = 14;

const styles = StyleSheet.create({
  frame: {
    alignSelf: 'flex-start',
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: Colors.primary5,
    borderRadius: radius.input,
  },
  mark: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    borderLeftWidth: MARK_SIZE,
    borderBottomWidth: MARK_SIZE,
    borderLeftColor: 'transparent',
    borderBottomColor: Colors.primary5,
  },
});
