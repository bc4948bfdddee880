export type StepperValue = number | string | null | undefined;
export type StepperChange = 'decrease' | 'increase' | 'input';

const isEmpty = (value: StepperValue) => value === undefined || value === null || value === '';

type Limits = { min: number; max: number; step: number };

/** Returns the value after a press or typed text: '' if the field was emptied, else a number within the limits. */
export const stepped = (value: StepperValue, change: StepperChange, { min, max, step }: Limits, typed = '') => {
  let next: number | '';
  if (change === 'input') next = typed === '' || Number.isNaN(Number(typed)) ? '' : Number(typed);
  else if (change === 'decrease') next = (isEmpty(value) ? min + step : Number(value)) - step;
  else next = (isEmpty(value) ? min - 1 : Number(value)) + step;
  return next === '' ? '' : Math.max(Math.min(next, max), min);
};

/** Which of the two buttons can be pressed. */
export const pressable = (value: StepperValue, { min, max }: Limits) => {
  if (isEmpty(value)) return { decrease: true, increase: true };
  const now = Number(value) || 0;
  return { decrease: now > min, increase: now < max };
};
