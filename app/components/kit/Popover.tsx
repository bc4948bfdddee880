import { type ReactNode, useRef, useState } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Floating } from '../overlay/Floating';
import { useDialog } from '../overlay/useDialog';
import { fill, noOutline, radius, shadow, space } from '../theme';
import { meantPress } from './meantPress';

type Frame = { x: number; y: number; width: number; height: number };

type Props = {
  /** The control that opens it. */
  anchor: (open: () => void, visible: boolean) => ReactNode;
  children: (close: () => void) => ReactNode;
  width?: number;
};

/**
 * Opens a bubble under a control. `anchor` draws the control and gets the function that opens the bubble; `children`
 * draws what is in the bubble and gets the function that closes it.
 */
export function Popover({ anchor, children, width = 200 }: Props) {
  const origin = useRef<View>(null);
  const [anchorFrame, setAnchorFrame] = useState<Frame>();
  const open = () => origin.current?.measureInWindow((x, y, w, height) => setAnchorFrame({ x, y, width: w, height }));
  const close = () => setAnchorFrame(undefined);
  const back = () => {
    close();
    return true;
  };
  return (
    <>
      <View ref={origin} collapsable={false} style={styles.anchor}>
        {anchor(open, !!anchorFrame)}
      </View>
      {anchorFrame ? (
        <Floating onBack={back}>
          <Bubble anchorFrame={anchorFrame} width={width} close={close}>
            {children(close)}
          </Bubble>
        </Floating>
      ) : null}
    </>
  );
}

type BubbleProps = { anchorFrame: Frame; width: number; close: () => void; children: ReactNode };

/** Shows the bubble under its control, with an arrow to it. A press beside the bubble closes it. */
function Bubble({ anchorFrame, width, close, children }: BubbleProps) {
  const window = useWindowDimensions();
  const layer = useRef<View>(null);
  const menu = useRef<View>(null);
  /** Where the layer begins in the window, from whose corner `anchorFrame` is measured. */
  const [layerOffset, setLayerOffset] = useState({ x: 0, y: 0 });
  useDialog(menu);
  const middle = anchorFrame.x + anchorFrame.width / 2 - layerOffset.x;
  const left = Math.max(space.s, Math.min(middle - width / 2, window.width - width - space.s));
  return (
    <View ref={layer} style={fill} onLayout={() => layer.current?.measureInWindow((x, y) => setLayerOffset({ x, y }))}>
      <Pressable accessible={false} tabIndex={-1} style={styles.ground} onPress={meantPress(close)} />
      <View
        ref={menu}
        role="group"
        tabIndex={-1}
        style={[styles.bubble, { width, left, top: anchorFrame.y + anchorFrame.height + 10 - layerOffset.y }]}
      >
        <View style={[styles.arrow, { left: middle - left - 6 }]} />
        <View style={styles.clip}>
          <View style={styles.lift}>{children}</View>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  anchor: { alignSelf: 'flex-start' },
  ground: { ...fill, cursor: 'auto' },
  bubble: {
    position: 'absolute',
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...noOutline,
    ...shadow.raised,
  },
  // The hairline above the first row is cut off.
  clip: { overflow: 'hidden', borderRadius: radius.card },
  lift: { marginTop: -StyleSheet.hairlineWidth },
  arrow: {
    position: 'absolute',
    top: -6,
    width: 12,
    height: 12,
    borderRadius: 2,
    backgroundColor: Colors.bg3,
    transform: [{ rotate: '45deg' }],
  },
});
