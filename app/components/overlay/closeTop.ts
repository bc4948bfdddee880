import { type Overlay, overlays } from '#/core/overlays';

/** Returns the button that dismissing a question presses: its cancel button, or its only one. */
const dismissalButtonOf = ({ entry }: Overlay) => {
  if (entry.kind !== 'alert') return undefined;
  const onlyButton = entry.buttons.length === 1 ? entry.buttons[0] : undefined;
  return entry.buttons.find(({ style }) => style === 'cancel') ?? onlyButton;
};

/**
 * Closes the topmost overlay, for the back button and Escape. In a question, this presses the button that cancels, or
 * the only one. If it has several buttons and none that cancels, it stays open. Returns false if there is nothing to
 * close.
 */
export const closeTop = (): boolean => {
  for (const overlay of [...overlays.shown()].reverse()) {
    const { id, entry } = overlay;
    if (entry.kind === 'toast' || (entry.kind === 'element' && entry.isCovered)) continue;
    if (entry.kind === 'alert') {
      const button = dismissalButtonOf(overlay);
      if (button || !entry.buttons.length) overlays.close(id);
      button?.onPress?.();
      return true;
    }
    if (entry.kind === 'element' && entry.onBack) {
      if (entry.onBack()) return true;
      continue;
    }
    overlays.close(id);
    return true;
  }
  return false;
};
