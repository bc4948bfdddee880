import { useState } from 'react';
import { type ChoiceProps, Options } from './Options';

type Props = Omit<ChoiceProps, 'fontName'> & { value?: number[]; selectChange: (chosen: number[]) => void };

/** Chooses several options. Gives their numbers from 1, in the order in which they were pressed. */
export function MultiSelection({ value = [], selectChange, ...options }: Props) {
  const [chosen, setChosen] = useState(value);
  const toggle = (number: number) => {
    const next = chosen.includes(number) ? chosen.filter((each) => each !== number) : [...chosen, number];
    setChosen(next);
    selectChange(next);
  };
  return <Options {...options} several isChosen={(number) => chosen.includes(number)} onPress={toggle} />;
}
