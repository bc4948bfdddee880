import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { type OverlayEntry, type OverlayHandle, overlays } from '#/core/overlays';
import { LoadingBox } from './LoadingBox';
import { Surface, type SurfacePosition } from './Surface';

type Options = {
  text?: ReactNode;
  position?: SurfacePosition;
  size?: 'small' | 'large' | number;
  overlayOpacity?: number;
  closeOnHardwareBackPress?: boolean;
  closeOnClickOverlay?: boolean;
};

let shown: { handle: OverlayHandle; options: Options } | undefined;

const hide = () => {
  shown?.handle.close();
  shown = undefined;
};

const entryOf = (options: Options): OverlayEntry => {
  const {
    text,
    size,
    position,
    overlayOpacity = 0,
    closeOnHardwareBackPress = true,
    closeOnClickOverlay = false,
  } = options;
  return {
    kind: 'element',
    onBack: () => {
      if (closeOnHardwareBackPress) hide();
      return true;
    },
    render: () => (
      <Surface
        position={position}
        backdropOpacity={overlayOpacity}
        onBackdrop={closeOnClickOverlay ? hide : undefined}
        label={typeof text === 'string' ? text : undefined}
        style={styles.frame}
      >
        <LoadingBox text={text} size={size} />
      </Surface>
    ),
  };
};

/** One box for the whole application, around long operations. */
export const Loading = {
  show: (options: Options = {}) => {
    if (!shown) {
      shown = { handle: overlays.show(entryOf(options)), options };
    } else if (options.text !== undefined) {
      shown.options = { ...shown.options, text: options.text };
      shown.handle.update(entryOf(shown.options));
    }
  },
  hide,
};

const styles = StyleSheet.create({
  frame: { width: 'auto', alignItems: 'center', backgroundColor: 'transparent', boxShadow: 'none' },
});
