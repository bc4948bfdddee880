import { useState } from 'react';
import { formBaseline } from '#/core/changes/formBaseline';

/**
 * For a form that stays open after a failed save. Compare the form with `base`, and call `noteTry` before each write.
 * `before`: the initial values.
 */
export const useFormBaseline = <T>(form: T, before: T) => {
  const [triedForms] = useState<T[]>([]);
  return {
    base: formBaseline(form, before, triedForms),
    noteTry: () => void triedForms.push(form),
  };
};
