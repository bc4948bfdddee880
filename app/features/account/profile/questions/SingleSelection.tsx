import { useState } from 'react';
import { type ChoiceProps, Options } from './Options';

type Props = ChoiceProps & { value?: number; selectChange: (chosen: number) => void };

/** Chooses one option. Gives its number from 1. */
export function SingleSelection({ value = 0, selectChange, ...options }: Props) {
  const [chosen, setChosen] = useState(value);
  const choose = (number: number) => {
    setChosen(number);
    selectChange(number);
  };
  return <Options {...options} isChosen={(number) => number === chosen} onPress={choose} />;
}
