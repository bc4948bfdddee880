import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { overlays } from '#/core/overlays';

type Place = { go: () => void };

const queue: Place[] = [];
let current: Place | undefined;

const isFree = () => !current && overlays.list().every(({ entry }) => entry.kind === 'toast');

const next = () => {
  if (!queue.length || !isFree()) return;
  current = queue.shift();
  current?.go();
};

overlays.subscribe(next);

/**
 * Pop-ups that come by themselves wait for each other, and for whatever else lies over the page. Pass whether this one
 * is wanted; show it while the answer is true. One whose page is out of sight holds up no other.
 */
export const useTurn = (isWanted: boolean): boolean => {
  const [mine, setMine] = useState(false);
  const isFocused = useIsFocused();
  const wanted = isWanted && isFocused;
  useEffect(() => {
    if (!wanted) return;
    const place: Place = { go: () => setMine(true) };
    queue.push(place);
    next();
    return () => {
      setMine(false);
      const at = queue.indexOf(place);
      if (at >= 0) queue.splice(at, 1);
      if (current !== place) return;
      current = undefined;
      // What was shown goes first.
      setTimeout(next);
    };
  }, [wanted]);
  return wanted && mine;
};
