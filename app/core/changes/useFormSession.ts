import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useUnlessEdited } from '#/core/changes/useUnlessEdited';
import { back } from '#/core/navigation';

/** As `useFormBaseline`, and `leave` closes the form, unless something was typed that isn't sent. */
export const useFormSession = <T>(route: { key: string }, form: T, before: T) => {
  const { base, noteTry, hasTried } = useFormBaseline(form, before);
  const leave = useUnlessEdited<void>(() => {
    // Opened again while an earlier opening saves, it has sent nothing itself.
    if (hasTried() || form === before) back(route);
  }, form);
  return { base, noteTry, leave };
};
