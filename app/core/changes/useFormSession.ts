import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useUnlessEdited } from '#/core/changes/useUnlessEdited';
import { back } from '#/core/navigation';

/** Like `useFormBaseline`. `leave` closes the form, unless the user has typed something that isn't sent. */
export const useFormSession = <T>(route: { key: string }, form: T, before: T) => {
  const { base, noteTry, hasTried } = useFormBaseline(form, before);
  const leave = useUnlessEdited<void>(() => {
    // Opened again during its save, a form has sent nothing itself: it closes if nothing was typed.
    if (hasTried() || form === before) back(route);
  }, form);
  return { base, noteTry, leave };
};
