export type StepperValue = number | string | null | undefined;
export type StepperChange = 'decrease' | 'increase' | 'input';

const isEmpty = (value: StepperValue) => value === undefined || value === null || value === '';

type Limits = { min: number; max: number; step: number; minTyped?: number; maxTyped?: number };

/**
 * Returns the whole number of a typed text, without what follows its decimal point, or undefined if the text is no
 * number. Points between thousands belong to the number: the field makes them of pasted commas, too.
 */
export const typedNumber = (text: string): string | undefined => {
  const compactText = text.replace(/\s/g, '');
  if (/^-?\d{1,3}(\.\d{3})+$/.test(compactText)) return compactText.replaceAll('.', '');
  return /^(-?\d*)(?:\.\d*)?$/.exec(compactText)?.[1];
};

/** Returns the value after a press or typed text: '' if the field was emptied, else a number within the limits. */
export const stepped = (
  value: StepperValue,
  change: StepperChange,
  { min, max, step, minTyped = min, maxTyped = max }: Limits,
  typed = '',
) => {
  let nextValue: number;
  if (change === 'input') {
    if (typed === '' || Number.isNaN(Number(typed))) return '';
    nextValue = Number(typed);
  } else if (change === 'decrease') nextValue = isEmpty(value) ? min : Number(value) - step;
  else nextValue = (isEmpty(value) ? min - 1 : Number(value)) + step;
  return change === 'input'
    ? Math.max(Math.min(nextValue, maxTyped), minTyped)
    : Math.max(Math.min(nextValue, max), min);
};

/** Returns which of the two buttons can be pressed. */
export const pressableButtons = (value: StepperValue, { min, max }: Limits) => {
  if (isEmpty(value)) return { decrease: true, increase: true };
  const current = Number(value) || 0;
  return { decrease: current > min, increase: current < max };
};
