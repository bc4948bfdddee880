import { type RefObject, useContext, useEffect, useState } from 'react';
import type { View } from 'react-native';
import { LayerContext } from './layer';

const focusable = 'a[href], button, input, textarea, select, [tabindex]';
const isStop = (element: HTMLElement) => element.offsetParent && element.tabIndex >= 0 && !element.matches(':disabled');

/** Keeps the keyboard focus within a dialog while it is open, and then returns it to where it was. */
export const useDialogFocus = (ref: RefObject<View | null>) => {
  const { leaving } = useContext(LayerContext);
  const [before] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    const box = ref.current as unknown as HTMLElement | null;
    if (!box || leaving) return;
    const hasFocus = () => box.contains(document.activeElement);
    // When a menu closed as this dialog opened, the focus is back at the menu's opener by now.
    const current = document.activeElement as HTMLElement | null;
    const opener = hasFocus() || current === document.body ? before : current;
    if (!hasFocus()) box.focus({ preventScroll: true });
    const keepIn = (event: KeyboardEvent) => {
      if (event.key !== 'Tab') return;
      const stops = [...box.querySelectorAll<HTMLElement>(focusable)].filter(isStop);
      const end = event.shiftKey ? stops[0] : stops.at(-1);
      const outside = !hasFocus();
      if (!outside && document.activeElement !== end && document.activeElement !== box) return;
      if (!outside && document.activeElement === box && !event.shiftKey) return;
      event.preventDefault();
      (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
    };
    box.addEventListener('keydown', keepIn);
    return () => {
      box.removeEventListener('keydown', keepIn);
      if (!hasFocus() && document.activeElement !== document.body) return;
      // The opener may be gone. Without the blur, a second key press would reach the button of the closing dialog.
      (document.activeElement as HTMLElement | null)?.blur();
      opener?.focus({ preventScroll: true });
    };
  }, [ref, before, leaving]);
};
