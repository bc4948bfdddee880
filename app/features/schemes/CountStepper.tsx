import type { ComponentProps } from 'react';
import { Stepper } from '#/components/kit/Stepper';
import { MAX_COUNT } from './maxCount';

type Props = Omit<ComponentProps<typeof Stepper>, 'minTyped' | 'max' | 'maxTyped'>;

/** A stepper that also takes 0 and numbers above `MAX_COUNT` if they are typed: the form says then that they are wrong. */
export const CountStepper = (props: Props) => (
  <Stepper {...props} minTyped={0} max={MAX_COUNT} maxTyped={Number.MAX_SAFE_INTEGER} />
);
