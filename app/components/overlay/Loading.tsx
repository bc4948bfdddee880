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

/** The loading box that was shown last. */
let lastBox: { key: number; options: Options } | undefined;

const hide = () => {
  if (lastBox) overlays.close(lastBox.key);
  lastBox = undefined;
};

type FreeBoxProps = Pick<Options, 'text' | 'size' | 'position'>;

/** The box alone, without a backdrop that would take the presses. */
function FreeBox({ position = 'center', ...box }: FreeBoxProps) {
  const { top, bottom } = useInsets();
  return (
    <View style={[styles.free, styles[position], { paddingTop: top + space.xxl, paddingBottom: bottom + space.xxl }]}>
      <LoadingBox {...box} />
    </View>
  );
}

/** Returns the overlay that asks the user to wait. With `modal` it blocks the page; otherwise he can go on working. */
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
    const isOpen = overlays.list().some(({ id }) => id === lastBox?.key);
    if (!lastBox || !isOpen) {
      lastBox = { key: showByKey(entryOf(options)), options };
    } else if (options.text !== undefined) {
      lastBox.options = { ...lastBox.options, text: options.text };
      overlays.update(lastBox.key, entryOf(lastBox.options));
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
