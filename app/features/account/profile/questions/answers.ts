/** The number of an option from 1, several such numbers, or a text. Null if it was removed. */
export type Answer = number | number[] | string | null;

/** One entry of a questionnaire as the cloud sends it. */
export type QuestionRecord = {
  /** 0: a group of questions; 1 one of several, 2 some of several, 3 one from a list, 4 free text. */
  type: number;
  title: string;
  /** 0: an answer is needed. */
  optional?: number | string | boolean | null;
  answers?: Answer;
  /** What can be chosen. */
  selection?: string[];
  /** Asked only while the question at this place of the same list has another answer than `ifChoose`; 0: always. */
  ifChooseQIndex?: number | null;
  ifChoose?: Answer;
  iconName?: string;
  subQuestion?: QuestionRecord[];
};

/** Returns whether the question must be answered. */
export const isNeeded = ({ optional }: QuestionRecord): boolean =>
  optional === 0 || optional === false || optional === '0';

const isEmpty = (answer: unknown) => !answer || (Array.isArray(answer) && !answer.length);

export const isQuestion = ({ type }: QuestionRecord): boolean => type >= 1 && type <= 4;

/** Returns whether another answer makes this question unnecessary. */
export const isSkipped = ({ ifChooseQIndex, ifChoose }: QuestionRecord, list: QuestionRecord[]): boolean =>
  !!ifChooseQIndex && list[ifChooseQIndex]?.answers === ifChoose;

/** Returns whether this question, one of `list`, still lacks a needed answer. */
export const isMissing = (question: QuestionRecord, list: QuestionRecord[]): boolean =>
  isQuestion(question) && isNeeded(question) && !isSkipped(question, list) && isEmpty(question.answers);

/** Returns whether any needed answer is missing. */
export const isIncomplete = (list: QuestionRecord[]): boolean =>
  list.some((question) =>
    question.type === 0
      ? question.subQuestion?.some((otherQuestion, _, group) => isMissing(otherQuestion, group))
      : isMissing(question, list),
  );
