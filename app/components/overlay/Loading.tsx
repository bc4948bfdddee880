import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type OverlayEntry, overlays } from '#/core/overlays';
import { useInsets } from '../screen/useInsets';
import { bareDialog, fill, space } from '../theme';
import { showByKey } from './ask';
import { LoadingBox } from './LoadingBox';
import { Surface, type SurfacePosition } from './Surface';

type Options = {
  text?: ReactNode;
  /** False: presses reach the page below. */
  modal?: boolean;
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

type FreeBoxProps = Pick<Options, 'text' | 'size' | 'position'>;

function FreeBox({ position = 'center', ...box }: FreeBoxProps) {
  const { top, bottom } = useInsets();
  return (
    <View style={[styles.free, styles[position], { paddingTop: top + space.xxl, paddingBottom: bottom + space.xxl }]}>
      <LoadingBox {...box} />
    </View>
  );
}

const entryOf = (options: Options): OverlayEntry => {
  const {
    text,
    modal = true,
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
    render: () =>
      modal ? (
        <Surface
          position={position}
          backdropOpacity={overlayOpacity}
          onBackdrop={closeOnClickOverlay ? hide : undefined}
          label={typeof text === 'string' ? text : undefined}
          style={bareDialog}
        >
          <LoadingBox text={text} size={size} />
        </Surface>
      ) : (
        <FreeBox {...{ text, size, position }} />
      ),
  };
};

/** The application's one loading box, for long operations. */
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

const styles = StyleSheet.create({
  free: { ...fill, alignItems: 'center', pointerEvents: 'none' },
  top: { justifyContent: 'flex-start' },
  center: { justifyContent: 'center' },
  bottom: { justifyContent: 'flex-end' },
});
