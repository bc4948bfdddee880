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
    case 1:
      return <SingleSelection {...{ ...frame, selectionList, checkBoxStyle }} value={number} selectChange={callback} />;
    case 2:
      return (
        <MultiSelection
          {...{ ...frame, selectionList, checkBoxStyle }}
          value={Array.isArray(answers) ? answers : []}
          selectChange={(chosen) => callback(chosen.length ? chosen : null)}
        />
      );
    case 3:
      // The list counts from 0, which would read as no answer.
      return (
        <DropdownSelection
          {...{ ...frame, selectionList }}
          value={number - 1}
          selectChange={(index) => callback(index + 1)}
        />
      );
    case 4:
      return <EssayQuestion {...frame} value={typeof answers === 'string' ? answers : ''} onValueChange={callback} />;
    default:
      return null;
  }
}
