import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange, writeAndVerify } from '#/core/changes/writeAndVerify';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { PartnerCoupon } from '../accounts/partnerCalls';
import { type CheckIn, getScheduleType, getWorkshopQDir, postWorkshopSurvey, punchIn } from '../events/eventCalls';
import { failsWith } from '../failsWith';
import { readCheckIns } from './checkIns';
import { evaluationOf, type FilledIn, surveyAnswers, type WorkshopForm } from './questions';

/** Reads the questions for visitors of a kind of event, in the user's language. */
export const readQuestions = async (kind: number | undefined): Promise<WorkshopForm> => {
  const kinds = await getScheduleType();
  // The kinds tell where the questions are.
  if (!kinds.length) throw new Error(I18n.t('home.getNpsFailed'));
  const dir = kinds.findLast(({ type }) => type === kind)?.dir ?? '';
  const language = store.getState().app.nimboAuth?.language || 'en';
  const { data } = await ensureSuccess(
    getWorkshopQDir<WorkshopForm['questions'], WorkshopForm['score']>(language, dir),
  );
  if (!Array.isArray(data?.data) || !data.score) throw new Error(I18n.t('home.getNpsFailed'));
  return { questions: data.data, score: data.score };
};

/** Returns the user's check-in to the event, or undefined if there is none. */
export const findCheckIn = async (workshopCode: string) => {
  const code = workshopCode.trim().toUpperCase();
  return (await readCheckIns()).find((entry) => entry.workshopCode.toUpperCase() === code);
};

type Answers = { workshopCode: string; form: WorkshopForm; points: number; filled: FilledIn };

/**
 * Sends the user's answers to an event's questions, then checks him in to it. Returns the coupons that he wins.
 * `filled`: which questions ask for his name and company.
 */
export const checkIn = async ({ workshopCode, form, points, filled }: Answers): Promise<PartnerCoupon[]> => {
  const { account: userId = '', accountId = 0, tenantId, company = '' } = store.getState().app.nimboAuth ?? {};
  const answerOf = (index: number | undefined) => (index === undefined ? '' : (form.questions[index]?.answers ?? ''));
  const survey = {
    userId,
    accountId,
    company: answerOf(filled.companyName),
    // The cloud keeps the user's name in this field.
    position: answerOf(filled.userName),
    data: surveyAnswers(form.questions),
    workshopCode,
  };
  const record: CheckIn = {
    userId,
    accountId,
    tenantId,
    company,
    punchPercent: 100,
    position: '',
    evaluation: evaluationOf(form, points),
    location: '',
    workshopCode,
  };
  let wonCoupons: PartnerCoupon[] = [];
  const sendCheckIn = async () => {
    wonCoupons = (await ensureSuccess(punchIn<PartnerCoupon>(record))).coupon ?? [];
  };
  const failure = 'Workshop.questionError2';
  await failsWith(
    failure,
    writeAndVerify(() => ensureSuccess(postWorkshopSurvey(survey))),
  );
  await failsWith(
    failure,
    makeChange(sendCheckIn, async () => !!(await findCheckIn(workshopCode))),
  );
  return wonCoupons;
};
