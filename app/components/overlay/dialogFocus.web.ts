import { type RefObject, useContext, useEffect, useState } from 'react';
import type { View } from 'react-native';
import { LayerContext } from './layer';

const focusable = 'a[href], button, input, textarea, select, [tabindex]';
const isTabStop = (element: HTMLElement) =>
  element.offsetParent && element.tabIndex >= 0 && !element.matches(':disabled');

/** Keeps the keyboard focus within a dialog while it is open, and then returns it to where it was. */
export const useDialogFocus = (ref: RefObject<View | null>) => {
  const { leaving } = useContext(LayerContext);
  const [firstOpener] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    const box = ref.current as unknown as HTMLElement | null;
    if (!box || leaving) return;
    const hasFocus = () => box.contains(document.activeElement);
    // When a menu closed as this dialog opened, the focus is back at the menu's opener by now.
    const current = document.activeElement as HTMLElement | null;
    const opener = hasFocus() || current === document.body ? firstOpener : current;
    if (!hasFocus()) box.focus({ preventScroll: true });
    const keepFocusInside = (event: KeyboardEvent) => {
      if (event.key !== 'Tab') return;
      const stops = [...box.querySelectorAll<HTMLElement>(focusable)].filter(isTabStop);
      const [firstStop, lastStop] = [stops[0], stops.at(-1)];
      const focused = document.activeElement;
      const wouldLeave = event.shiftKey ? focused === firstStop || focused === box : focused === lastStop;
      if (hasFocus() && !wouldLeave) return;
      event.preventDefault();
      (event.shiftKey ? lastStop : firstStop)?.focus();
    };
    box.addEventListener('keydown', keepFocusInside);
    return () => {
      box.removeEventListener('keydown', keepFocusInside);
      if (!hasFocus() && document.activeElement !== document.body) return;
      // The opener may be gone. Without the blur, a second key press would reach the button of the closing dialog.
      (document.activeElement as HTMLElement | null)?.blur();
      opener?.focus({ preventScroll: true });
    };
  }, [ref, firstOpener, leaving]);
};
