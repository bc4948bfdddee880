/** An option's number from 1, a list of such numbers, or a text; null once it was taken back. */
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

/** Whether the questionnaire can't be saved without it. */
export const isNeeded = ({ optional }: QuestionRecord): boolean =>
  optional === 0 || optional === false || optional === '0';

const isEmpty = (answer: unknown) => !answer || (Array.isArray(answer) && !answer.length);

export const isQuestion = ({ type }: QuestionRecord): boolean => type >= 1 && type <= 4;

/** Whether the answer to another question makes this one needless. */
export const isSkipped = ({ ifChooseQIndex, ifChoose }: QuestionRecord, list: QuestionRecord[]): boolean =>
  !!ifChooseQIndex && list[ifChooseQIndex]?.answers === ifChoose;

/** Whether a needed answer to the question, one of `list`, is still missing. */
export const isMissing = (question: QuestionRecord, list: QuestionRecord[]): boolean =>
  isQuestion(question) && isNeeded(question) && !isSkipped(question, list) && isEmpty(question.answers);

/** Whether a needed answer is still missing. */
export const isIncomplete = (list: QuestionRecord[]): boolean =>
  list.some((question) =>
    question.type === 0
      ? question.subQuestion?.some((each, _, group) => isMissing(each, group))
      : isMissing(question, list),
  );
