import type { StyleProp, ViewStyle } from 'react-native';
import { type Answer, isNeeded, type QuestionRecord } from './answers';
import { DropdownSelection } from './DropdownSelection';
import { EssayQuestion } from './EssayQuestion';
import { MultiSelection } from './MultiSelection';
import { SingleSelection } from './SingleSelection';

type Props = {
  item: QuestionRecord;
  iconName?: string;
  /** The user has tried to continue without an answer. */
  isMissing?: boolean;
  checkBoxStyle?: StyleProp<ViewStyle>;
  callback: (answer: Answer) => void;
};

/** Shows a question with the control for its kind of answer: one or several options, a list, or a text. */
export function Question({ item, iconName, isMissing, checkBoxStyle, callback }: Props) {
  const { type, title, selection: selectionList, answers } = item;
  const frame = { title, iconName, required: isNeeded(item), isMissing };
  const number = typeof answers === 'number' ? answers : 0;
  switch (type) {
    // One of several options.
    case 1:
      return <SingleSelection {...{ ...frame, selectionList, checkBoxStyle }} value={number} selectChange={callback} />;
    // Several options.
    case 2:
      return (
        <MultiSelection
          {...{ ...frame, selectionList, checkBoxStyle }}
          value={Array.isArray(answers) ? answers : []}
          selectChange={(chosen) => callback(chosen.length ? chosen : null)}
        />
      );
    // One option from a list, which counts from 0. That would read as no answer.
    case 3:
      return (
        <DropdownSelection
          {...{ ...frame, selectionList }}
          value={number - 1}
          selectChange={(index) => callback(index + 1)}
        />
      );
    // A text.
    case 4:
      return <EssayQuestion {...frame} value={typeof answers === 'string' ? answers : ''} onValueChange={callback} />;
    default:
      return null;
  }
}
