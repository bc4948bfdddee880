let guarded = false;
let release: ReturnType<typeof setTimeout> | undefined;

/** Runs the action unless another guarded one ran within the last `ms`. One guard for all controls. */
export const debounceClick = <T>(action: () => T, ms = 1000): T | undefined => {
  if (guarded) return undefined;
  guarded = true;
  clearTimeout(release);
  release = setTimeout(() => {
    guarded = false;
  }, ms);
  return action();
};
