import { I18n } from '#/core/text/I18n';
import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';
import { type Answer, isQuestion, isSkipped, type QuestionRecord } from './questions/answers';

type Questionnaire = { title: string; hint: string; list: QuestionRecord[] };

const PATH = '/service/api/internationalRegister/profile';

/** The questions that the cloud has for the user, with what he has answered before. */
export const getUserProfileQuestions = cloudCall(
  (): CloudRequest<Questionnaire> => ({
    method: 'GET',
    route: `${PATH}${route`?language=${I18n.locale.split('-')[0]}&access_token=`}`,
  }),
);

export const saveUserProfile = cloudCall((list: QuestionRecord[]) => ({
  method: 'PUT',
  route: `${PATH}?access_token=`,
  data: { answers: answersOf(list) },
}));

/** The answers in the order of the questions; null where there is none, or where the question no longer applies. */
const answersOf = (list: QuestionRecord[]): (Answer | (Answer | null)[])[] =>
  list.map((question) =>
    question.type === 0
      ? (question.subQuestion ?? []).map((each, _, group) => answerOf(each, group))
      : answerOf(question, list),
  );

const answerOf = (question: QuestionRecord, list: QuestionRecord[]): Answer =>
  isQuestion(question) && !isSkipped(question, list) ? (question.answers ?? null) : null;
