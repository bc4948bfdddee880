let guarded = false;
let release: ReturnType<typeof setTimeout> | undefined;

/** Runs the action, and ignores further ones for `ms`, whichever control they come from. */
export const debounceClick = <T>(action: () => T, ms = 1000): T | undefined => {
  if (guarded) return undefined;
  guarded = true;
  clearTimeout(release);
  release = setTimeout(() => {
    guarded = false;
  }, ms);
  return action();
};
