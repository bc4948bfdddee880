export type StepperValue = number | string | null | undefined;
export type StepperChange = 'decrease' | 'increase' | 'input';

const isEmpty = (value: StepperValue) => value === undefined || value === null || value === '';

type Limits = { min: number; max: number; step: number; minTyped?: number };

/** Returns the value after a press or typed text: '' if the field was emptied, else a number within the limits. */
export const stepped = (
  value: StepperValue,
  change: StepperChange,
  { min, max, step, minTyped = min }: Limits,
  typed = '',
) => {
  let nextValue: number;
  if (change === 'input') {
    if (typed === '' || Number.isNaN(Number(typed))) return '';
    nextValue = Number(typed);
  } else if (change === 'decrease') nextValue = isEmpty(value) ? min : Number(value) - step;
  else nextValue = (isEmpty(value) ? min - 1 : Number(value)) + step;
  return Math.max(Math.min(nextValue, max), change === 'input' ? minTyped : min);
};

/** Returns which of the two buttons can be pressed. */
export const pressableButtons = (value: StepperValue, { min, max }: Limits) => {
  if (isEmpty(value)) return { decrease: true, increase: true };
  const current = Number(value) || 0;
  return { decrease: current > min, increase: current < max };
};
