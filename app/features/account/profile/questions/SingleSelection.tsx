import { useState } from 'react';
import { type ChoiceProps, Options } from './Options';

type Props = ChoiceProps & { value?: number; selectChange: (chosenNumber: number) => void };

/** Chooses one option. Gives its number from 1. */
export function SingleSelection({ value = 0, selectChange, ...options }: Props) {
  const [chosenNumber, setChosenNumber] = useState(value);
  const choose = (number: number) => {
    setChosenNumber(number);
    selectChange(number);
  };
  return <Options {...options} isChosen={(number) => number === chosenNumber} onPress={choose} />;
}
