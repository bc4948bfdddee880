/*
 * Keeps the chosen numbers and passes a new list to the parent at each press, while `Options`
 * draws them.
 */
import { useState } from 'react';
import { type ChoiceProps, Options } from './Options';

type Props = Omit<ChoiceProps, 'fontName'> & { value?: number[]; selectChange: (chosenNumbers: number[]) => void };

/** Chooses several options. Gives their numbers from 1, in the order in which they were pressed. */
export function MultiSelection({ value = [], selectChange, ...options }: Props) {
  const [chosenNumbers, setChosenNumbers] = useState(value);
  const toggle = (number: number) => {
    // With [3] chosen, pressing 1 gives [3, 1]; pressing 3 then leaves [1]. Deselecting the last
    // option gives an empty list.
    const newNumbers = chosenNumbers.includes(number)
      ? chosenNumbers.filter((chosenNumber) => chosenNumber !== number)
      : [...chosenNumbers, number];
    setChosenNumbers(newNumbers);
    selectChange(newNumbers);
  };
  return <Options {...options} several isChosen={(number) => chosenNumbers.includes(number)} onPress={toggle} />;
}
