/** What a screen reader says of a row of steps: the name of the one at hand, and how far that is. */
export const stepProgress = (steps: string[], step: number) => ({
  accessible: true,
  role: 'progressbar' as const,
  'aria-label': steps[step],
  'aria-valuemin': 1,
  'aria-valuemax': steps.length,
  'aria-valuenow': step + 1,
});
