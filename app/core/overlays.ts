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
  | {
      kind: 'alert';
      title?: string;
      message?: string;
      buttons: AlertButton[];
      /** The question has nothing to do with the page below. */
      isGeneral?: boolean;
    }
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
      /** Set for a question or message, which waits its turn like an `alert`. */
      isDialog?: boolean;
    };

export type Overlay = { id: number; entry: OverlayEntry };
export type OverlayHandle = { id: number; close: () => void; update: (entry: OverlayEntry) => void };

let allOverlays: readonly Overlay[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

const setOverlays = (nextOverlays: readonly Overlay[]) => {
  allOverlays = nextOverlays;
  for (const listener of listeners) listener();
};

const isDialog = ({ entry }: Overlay) => entry.kind === 'alert' || (entry.kind === 'element' && !!entry.isDialog);

const isHidden = ({ entry }: Overlay) => entry.kind === 'element' && !!entry.isCovered;

/** Returns the uppermost overlay that the user can press, if there is any. Short messages don't count. */
const frontOf = (shownOverlays: readonly Overlay[]) =>
  shownOverlays.findLast((overlay) => overlay.entry.kind !== 'toast' && !isHidden(overlay));

/**
 * Returns the overlays on the screen. A question or message waits until the user has closed the one below it: otherwise
 * it would appear under his finger.
 */
const listShown = () =>
  allOverlays.filter((overlay, index) => {
    const overlayBelow = isDialog(overlay) && frontOf(allOverlays.slice(0, index));
    return !overlayBelow || !isDialog(overlayBelow);
  });

/** Closes all overlays that `isKept` doesn't name, and cancels the questions among them: work may wait for an answer. */
const cancelUnless = (isKept: (overlay: Overlay) => boolean) => {
  const closedOverlays = allOverlays.filter((overlay) => !isKept(overlay));
  if (!closedOverlays.length) return;
  setOverlays(allOverlays.filter(isKept));
  for (const { entry } of closedOverlays) {
    if (entry.kind === 'password') entry.answer();
    if (entry.kind === 'alert') entry.buttons.find(({ style }) => style === 'cancel')?.onPress?.();
  }
  // Instead of what was cancelled, the user may now be asked something else.
  cancelUnless(isKept);
};

/** Whether the overlay stays when the page below closes: a sheet, a general question, or one that must be answered. */
const outlivesPage = ({ entry }: Overlay) => {
  // A question with `onBack` must be answered.
  if (entry.kind === 'element') return !entry.isDialog || !!entry.onBack;
  return entry.kind === 'alert' && !!entry.isGeneral;
};

const asksNothing = ({ entry }: Overlay) =>
  entry.kind === 'toast' || (entry.kind === 'alert' && entry.buttons.length < 2);

/** Whether a dialog only tells the user something: no button of it does more than close it. */
const isMessage = (entry: OverlayEntry) => entry.kind === 'alert' && !entry.buttons.some(({ onPress }) => onPress);

/** Returns the dialog with the same message that is open or waits, if there is any. */
const findSameMessage = (entry: OverlayEntry) =>
  isMessage(entry)
    ? allOverlays.find(
        ({ entry: otherEntry }) => isMessage(otherEntry) && JSON.stringify(otherEntry) === JSON.stringify(entry),
      )
    : undefined;

/** Everything that floats above the screens, lowest first. */
export const overlays = {
  /**
   * Shows an overlay. A message that is already open isn't shown again: a button pressed twice may find the same
   * obstacle twice.
   */
  show: (entry: OverlayEntry): OverlayHandle => {
    const sameMessage = findSameMessage(entry);
    const id = sameMessage?.id ?? ++lastId;
    if (!sameMessage) setOverlays([...allOverlays, { id, entry }]);
    return {
      id,
      close: () => overlays.close(id),
      update: (nextEntry) => overlays.update(id, nextEntry),
    };
  },
  update: (id: number, entry: OverlayEntry) =>
    setOverlays(allOverlays.map((overlay) => (overlay.id === id ? { id, entry } : overlay))),
  close: (id: number) => setOverlays(allOverlays.filter((overlay) => overlay.id !== id)),
  /** Closes the messages and cancels the questions about a page that closes, also those that wait. Sheets stay. */
  closeMessages: () => cancelUnless(outlivesPage),
  /** Cancels only the questions about a page that closes. The user goes on reading the messages. */
  cancelQuestions: () => cancelUnless((overlay) => outlivesPage(overlay) || asksNothing(overlay)),
  /** The overlays on the screen. */
  shown: listShown,
  front: () => frontOf(listShown()),
  /** The overlays on the screen and the dialogs that wait, in the order in which they came. */
  list: () => allOverlays,
  subscribe: (listener: () => void) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
