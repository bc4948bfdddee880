import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';

/**
 * For `onLayout`: gives `measure` the size of a view. Leaves out the empty size that a covered screen has in a browser,
 * with which the screen would be drawn anew when the user returns.
 */
export const whenVisible =
  (measure: (layout: LayoutRectangle) => void) =>
  ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.width || layout.height) measure(layout);
  };
