import { useState } from 'react';
import { baseOf } from '#/core/baseOf';
import { back } from '#/core/navigation';
import { useUnlessEdited } from '#/core/useUnlessEdited';

/**
 * For a form that stays open after a try: `base` is what it has to be compared with, `noteTry` goes before each write, and `leave`
 * closes it, unless something was typed that isn't sent. `before`: how it began.
 */
export const useSent = <T>(route: { key: string }, form: T, before: T) => {
  const [tried] = useState<T[]>([]);
  const leave = useUnlessEdited<void>(() => {
    // Opened again while an earlier opening saves, it has sent nothing itself.
    if (tried.length || form === before) back(route);
  }, form);
  return { base: baseOf(form, before, tried), noteTry: () => void tried.push(form), leave };
};
