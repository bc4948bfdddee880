import { useEffect, useState } from 'react';
import { useIsInFront } from '#/core/inFront';
import { overlays } from '#/core/overlays';

type QueuedPopup = { go: () => void };

const queue: QueuedPopup[] = [];
let current: QueuedPopup | undefined;

const isFree = () => !current && overlays.list().every(({ entry }) => entry.kind === 'toast');

const showNext = () => {
  if (!queue.length || !isFree()) return;
  current = queue.shift();
  current?.go();
};

overlays.subscribe(showNext);

/**
 * Returns whether a pop-up that appears by itself may be shown now. Such pop-ups wait for each other and for dialogs.
 * One whose page is covered doesn't delay the others.
 */
export const useTurn = (isWanted: boolean): boolean => {
  const [isMyTurn, setMyTurn] = useState(false);
  const isFocused = useIsInFront();
  const mayShow = isWanted && isFocused;
  useEffect(() => {
    if (!mayShow) return;
    const popup: QueuedPopup = { go: () => setMyTurn(true) };
    queue.push(popup);
    showNext();
    return () => {
      setMyTurn(false);
      const index = queue.indexOf(popup);
      if (index >= 0) queue.splice(index, 1);
      if (current !== popup) return;
      current = undefined;
      // The old pop-up has to close first.
      setTimeout(showNext);
    };
  }, [mayShow]);
  return mayShow && isMyTurn;
};
