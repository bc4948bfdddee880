import type { ReactElement } from 'react';

export type AlertButton = { text: string; style?: 'cancel' | 'danger'; onPress?: () => void };

export type ToastEntry = {
  kind: 'toast';
  text: string;
  position: 'top' | 'center' | 'bottom';
  duration: number;
  /** An icon before the text; "loading" turns. */
  icon?: string;
  onClosed?: () => void;
};

export type OverlayEntry =
  | ToastEntry
  | { kind: 'alert'; title?: string; message?: string; buttons: AlertButton[] }
  /**
   * Asks for the password of a device. `answer` is always called, without a password if the user closes the question.
   */
  | { kind: 'password'; title: string; answer: (password?: string) => void }
  | {
      kind: 'element';
      render: (close: () => void) => ReactElement;
      /** Runs instead of closing when the back button is pressed. False passes the press on to the overlay below. */
      onBack?: () => boolean;
      /** The overlay is hidden, with all that was typed there, while another screen covers its own. */
      isCovered?: boolean;
    };

export type Overlay = { id: number; entry: OverlayEntry };
export type OverlayHandle = { id: number; close: () => void; update: (entry: OverlayEntry) => void };

let openOverlays: readonly Overlay[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

const setOverlays = (nextOverlays: readonly Overlay[]) => {
  openOverlays = nextOverlays;
  for (const listener of listeners) listener();
};

/** Whether a dialog only tells the user something: no button of it does more than close it. */
const isMessage = (entry: OverlayEntry) => entry.kind === 'alert' && !entry.buttons.some(({ onPress }) => onPress);

/** Returns the open dialog with the same message, if there is any. */
const findSameMessage = (entry: OverlayEntry) =>
  isMessage(entry)
    ? openOverlays.find(
        ({ entry: otherEntry }) => isMessage(otherEntry) && JSON.stringify(otherEntry) === JSON.stringify(entry),
      )
    : undefined;

/** Everything that floats above the screens, lowest first. */
export const overlays = {
  /** A message that is already open isn't shown again: a button pressed twice may find the same obstacle twice. */
  show: (entry: OverlayEntry): OverlayHandle => {
    const sameMessage = findSameMessage(entry);
    const id = sameMessage?.id ?? ++lastId;
    if (!sameMessage) setOverlays([...openOverlays, { id, entry }]);
    return {
      id,
      close: () => overlays.close(id),
      update: (nextEntry) => overlays.update(id, nextEntry),
    };
  },
  update: (id: number, entry: OverlayEntry) =>
    setOverlays(openOverlays.map((overlay) => (overlay.id === id ? { id, entry } : overlay))),
  close: (id: number) => setOverlays(openOverlays.filter((overlay) => overlay.id !== id)),
  /** Closes all messages and questions, but no sheets. */
  closeMessages: () => setOverlays(openOverlays.filter(({ entry }) => entry.kind === 'element')),
  list: () => openOverlays,
  subscribe: (listener: () => void) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
