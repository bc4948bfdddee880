import { useState } from 'react';
import { Delayed } from './Delayed';
import { HIDDEN_MS } from './delays';
import { Screen } from './Screen';
import { Skeleton } from './Skeleton';

/**
 * Shown until a screen is drawn. The skeleton would flash if the screen came at once, so it appears only a moment after
 * `openedAt`, the time of the press.
 */
export function Coming({ openedAt, wide }: { openedAt: number; wide?: boolean }) {
  // The skeleton may be visible already, and stays so when the screen's code begins to load.
  const [isLate] = useState(() => Date.now() - openedAt > HIDDEN_MS);
  return (
    <Screen wide={wide}>
      {isLate ? (
        <Skeleton />
      ) : (
        <Delayed>
          <Skeleton />
        </Delayed>
      )}
    </Screen>
  );
}
