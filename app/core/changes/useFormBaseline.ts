import { useState } from 'react';
import { formBaseline } from '#/core/changes/formBaseline';

/**
 * For a form that stays open after a try: `base` is what it has to be compared with, and `noteTry` goes before each write.
 * `before`: how it began.
 */
export const useFormBaseline = <T>(form: T, before: T) => {
  const [tried] = useState<T[]>([]);
  return {
    base: formBaseline(form, before, tried),
    noteTry: () => void tried.push(form),
    hasTried: () => tried.length > 0,
  };
};
