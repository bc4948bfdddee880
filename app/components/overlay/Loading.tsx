import type { ReactNode } from 'react';
import { type OverlayEntry, overlays } from '#/core/overlays';
import { bareDialog } from '../theme';
import { showByKey } from './ask';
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

let shown: { key: number; options: Options } | undefined;

const hide = () => {
  if (shown) overlays.close(shown.key);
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
        style={bareDialog}
      >
        <LoadingBox text={text} size={size} />
      </Surface>
    ),
  };
};

/** One box for the whole application, around long operations. */
export const Loading = {
  show: (options: Options = {}) => {
    const isUp = overlays.list().some(({ id }) => id === shown?.key);
    if (!shown || !isUp) {
      shown = { key: showByKey(entryOf(options)), options };
    } else if (options.text !== undefined) {
      shown.options = { ...shown.options, text: options.text };
      overlays.update(shown.key, entryOf(shown.options));
    }
  },
  hide,
};
