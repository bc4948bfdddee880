/** Makes a screen reader say the name and number of the present step. */
export const stepProgress = (steps: string[], step: number) => ({
  accessible: true,
  role: 'progressbar' as const,
  'aria-label': steps[step],
  'aria-valuemin': 1,
  'aria-valuemax': steps.length,
  'aria-valuenow': step + 1,
});
