import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';
import { type Answer, isQuestion, isSkipped, type QuestionRecord } from './questions/answers';

type Questionnaire = { title: string; hint: string; list: QuestionRecord[] };

const PATH = '/service/api/internationalRegister/profile';

/** Reads the questions for the user, with his earlier answers. */
export const getUserProfileQuestions = cloudCall(
  (): CloudRequest<Questionnaire> => ({
    method: 'GET',
    route: `${PATH}${route`?language=${I18n.locale.split('-')[0]}&access_token=`}`,
  }),
);

export const saveUserProfile = cloudCall((list: QuestionRecord[]) => ({
  method: 'PUT',
  route: `${PATH}?access_token=`,
  data: { answers: answersOf(list) } satisfies { answers: ReturnType<typeof answersOf> },
}));

/**
 * Returns the answers in the order of the questions, with null for missing ones and for questions that no longer apply.
 */
const answersOf = (list: QuestionRecord[]): (Answer | (Answer | null)[])[] =>
  list.map((question) =>
    question.type === 0
      ? (question.subQuestion ?? []).map((otherQuestion, _, group) => answerOf(otherQuestion, group))
      : answerOf(question, list),
  );

const answerOf = (question: QuestionRecord, list: QuestionRecord[]): Answer =>
  isQuestion(question) && !isSkipped(question, list) ? (question.answers ?? null) : null;
