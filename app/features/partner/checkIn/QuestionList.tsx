import { Fragment } from 'react';
import { StyleSheet, Text } from 'react-native';
import { space, type } from '#/components/theme';
import { type Answer, isMissing, Question } from '#/features/account';
import { answerAt, GROUP, type WorkshopQuestion } from './questions';

type Props = {
  questions: WorkshopQuestion[];
  /** Marks the answers that are missing. */
  isChecked: boolean;
  onChange: (questions: WorkshopQuestion[]) => void;
};

/**
 * Shows an event's questions with the controls to answer them. A group of questions is a title with its own questions
 * below. `isChecked`: missing answers are marked.
 */
export function QuestionList({ questions, isChecked, onChange }: Props) {
  const answer = (index: number, subIndex?: number) => (answers: Answer) =>
    onChange(answerAt(questions, answers, index, subIndex));
  return questions.map(({ subQuestion = [], ...question }, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a question is known by its place
    <Fragment key={index}>
      {question.type === GROUP ? (
        <Text role="heading" style={styles.group}>
          {question.title}
        </Text>
      ) : (
        <Question
          item={question}
          iconName={question.iconName}
          isMissing={isChecked && isMissing(question, questions)}
          callback={answer(index)}
        />
      )}
      {question.type === GROUP
        ? subQuestion.map((groupQuestion, subIndex) => (
            <Question
              // biome-ignore lint/suspicious/noArrayIndexKey: as above
              key={subIndex}
              item={groupQuestion}
              iconName={question.iconName}
              isMissing={isChecked && isMissing(groupQuestion, subQuestion)}
              callback={answer(index, subIndex)}
            />
          ))
        : null}
    </Fragment>
  ));
}

const styles = StyleSheet.create({ group: { ...type.header, marginTop: space.s, marginLeft: space.xs } });
