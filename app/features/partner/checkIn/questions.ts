import { type Answer, isIncomplete, isNeeded, isQuestion, type QuestionRecord } from '#/features/account';
import type { PartnerRoleInfo } from '../accounts/partnerCalls';

export type WorkshopQuestion = QuestionRecord & {
  /** The field of the user's role that is filled in as the answer. */
  sessionName?: string;
};

export type WorkshopScoreRule = {
  /** False: no score is asked for. */
  show?: boolean;
  /** 0: chosen from a list; 1: set with a slider. */
  type?: number;
  title?: string;
  min?: number;
  max?: number;
  unit?: number;
};

export type WorkshopForm = { questions: WorkshopQuestion[]; score: WorkshopScoreRule };

/** The places of the questions that were answered from the user's role. */
export type FilledIn = { companyName?: number; userName?: number };

/** The type of a title that has questions of its own. */
export const GROUP = 0;

/** Fills in the answers that the user's role contains. */
export const fillIn = (
  questions: WorkshopQuestion[],
  role: Partial<PartnerRoleInfo> = {},
): { questions: WorkshopQuestion[]; filled: FilledIn } => {
  const filled: FilledIn = {};
  const answered = questions.map((question, index) => {
    const name = question.sessionName;
    if (question.type === GROUP || (name !== 'companyName' && name !== 'userName') || !role[name]) return question;
    filled[name] = index;
    return { ...question, answers: role[name] };
  });
  return { questions: answered, filled };
};

/** Answers the question at `position`, or the one at `sub` in the group there. */
export const answerAt = (
  questions: WorkshopQuestion[],
  answers: Answer,
  position: number,
  sub?: number,
): WorkshopQuestion[] =>
  questions.map((question, index) => {
    if (index !== position) return question;
    if (sub === undefined) return { ...question, answers };
    return { ...question, subQuestion: answerAt(question.subQuestion ?? [], answers, sub) };
  });

/** Whether a required question has no control in this version. */
const isUnsupported = (question: WorkshopQuestion): boolean =>
  question.type === GROUP
    ? !!question.subQuestion?.some(isUnsupported)
    : !isQuestion(question) && isNeeded(question) && !question.answers;

const isScored = ({ show = true }: WorkshopScoreRule) => show;

/** Whether the score has a control. */
export const hasScore = (rule: WorkshopScoreRule): boolean => isScored(rule) && !!rule.title;

/** Whether something is asked that can't be answered here. */
export const isUnanswerable = ({ questions, score }: WorkshopForm): boolean =>
  questions.some(isUnsupported) || (isScored(score) && !score.title);

export const isUnfinished = (form: WorkshopForm, points: number): boolean =>
  isIncomplete(form.questions) || isUnanswerable(form) || (isScored(form.score) && !points);

/** Returns the step between two scores, and the lowest and highest score counted in steps. */
export const scoreSteps = ({ min = 0, max = 0, unit = 1 }: WorkshopScoreRule) => {
  const step = unit > 0 ? unit : 1;
  return { step, first: min / step, last: max / step };
};

const rounded = (points: number) => Number(points.toFixed(6));

/** All scores that can be chosen, the best first. */
export const scoreChoices = (rule: WorkshopScoreRule): number[] => {
  const { step, first, last } = scoreSteps(rule);
  const count = Math.max(0, Math.floor(rounded(last - first)) + 1);
  return Array.from({ length: count }, (_, index) => rounded((first + index) * step)).reverse();
};

export type SurveyAnswer = { id: number; answers?: Answer; type: number; title: string };

/** One entry for each answer; those of a group carry its title before their own. */
export const surveyAnswers = (questions: WorkshopQuestion[]): SurveyAnswer[] =>
  questions
    .flatMap(({ type, title, answers, subQuestion = [] }) =>
      type === GROUP
        ? subQuestion.map((sub) => ({ answers: sub.answers, type: sub.type, title: title + sub.title }))
        : [{ answers, type, title }],
    )
    .map((entry, index) => ({ id: index + 1, ...entry }));

export const evaluationOf = ({ score }: WorkshopForm, points: number): number => (isScored(score) ? points : -1);
