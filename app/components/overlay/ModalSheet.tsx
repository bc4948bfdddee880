import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Floating } from './Floating';
import { Surface, type SurfacePosition } from './Surface';

export type SheetRef = { open: () => void; close: () => void };

type SheetProps = {
  ref?: Ref<SheetRef>;
  isOpen?: boolean;
  startOpen?: boolean;
  position?: SurfacePosition;
  /** Stays visible when another screen is opened. */
  coverScreen?: boolean;
  backdropOpacity?: number;
  backdropPressToClose?: boolean;
  backButtonClose?: boolean;
  /** What the back button and Escape do in place of closing. */
  onBack?: () => void;
  swipeToClose?: boolean;
  /** Runs once, whatever closed it. */
  onClosed?: () => void;
  /** Runs only if the user closed it, not its owner. */
  onDismiss?: () => void;
  /** What a screen reader says first. */
  label?: string;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode | ((close: () => void) => ReactNode);
};

/**
 * Shows its children in a dialog, or in a sheet at the edge of the screen. The user closes it by a press beside it, by
 * going back or by swiping, unless a parameter forbids it. `onDismiss` is called only then, `onClosed` however it
 * closes.
 */
export function ModalSheet({
  ref,
  isOpen,
  startOpen = false,
  position = 'center',
  coverScreen,
  backdropOpacity,
  backdropPressToClose = true,
  backButtonClose = true,
  onBack,
  swipeToClose = position !== 'center',
  onClosed,
  onDismiss,
  label,
  style,
  children,
}: SheetProps) {
  const [lastIsOpen, setLastIsOpen] = useState(isOpen);
  const [open, setOpen] = useState(isOpen ?? startOpen);
  if (lastIsOpen !== isOpen) {
    setLastIsOpen(isOpen);
    setOpen(!!isOpen);
  }
  const close = () => {
    setOpen(false);
    onDismiss?.();
  };
  useImperativeHandle(ref, () => ({ open: () => setOpen(true), close: () => setOpen(false) }), []);

  const wasOpen = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only closing calls the handler
  useEffect(() => {
    if (wasOpen.current && !open) onClosed?.();
    wasOpen.current = open;
  }, [open]);

  if (!open) return null;
  const goBack = () => {
    if (onBack) onBack();
    else if (backButtonClose) close();
    return true;
  };
  return (
    <Floating onBack={goBack} overAll={coverScreen}>
      <Surface
        position={position}
        backdropOpacity={backdropOpacity}
        onBackdrop={backdropPressToClose ? close : undefined}
        onSwipe={swipeToClose ? close : undefined}
        label={label}
        style={style}
      >
        {typeof children === 'function' ? children(close) : children}
      </Surface>
    </Floating>
  );
}
