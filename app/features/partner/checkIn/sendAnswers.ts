import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { PartnerCoupon } from '../accounts/partnerCalls';
import { getScheduleType, getWorkshopQDir, postWorkshopSurvey, punchIn } from '../events/eventCalls';
import { readCheckIns } from './checkIns';
import { evaluationOf, type Filled, surveyAnswers, type WorkshopForm } from './questions';

/** What the visitors of such an event are asked, in the user's language. */
export const readQuestions = async (kind: number | undefined): Promise<WorkshopForm> => {
  const kinds = await getScheduleType();
  // Without the kinds nobody knows which questions these would be.
  if (!kinds.length) throw new Error(I18n.t('home.getNpsFailed'));
  const dir = kinds.findLast(({ type }) => type === kind)?.dir ?? '';
  const language = store.getState().app.nimboAuth?.language || 'en';
  const { success, msg, data } = await getWorkshopQDir<WorkshopForm['questions'], WorkshopForm['score']>(language, dir);
  if (!success || !Array.isArray(data?.data) || !data.score) throw new Error(msg || I18n.t('home.getNpsFailed'));
  return { questions: data.data, score: data.score };
};

/** When the user has checked in to the event, as the cloud has it. */
export const findCheckIn = async (workshopCode: string) => {
  const wanted = workshopCode.trim().toUpperCase();
  return (await readCheckIns()).find((entry) => entry.workshopCode.toUpperCase() === wanted);
};

const failed = (msg: string) => new Error(sentences(I18n.t('Workshop.questionError2'), msg));

type Answered = { workshopCode: string; form: WorkshopForm; points: number; filled: Filled };

/** Sends the answers, then says that the user is there, and gives what he wins by it. */
export const checkIn = async ({ workshopCode, form, points, filled }: Answered): Promise<PartnerCoupon[]> => {
  const { account: userId = '', accountId = 0, tenantId, company = '' } = store.getState().app.nimboAuth ?? {};
  const answerOf = (at: number | undefined) => (at === undefined ? '' : (form.questions[at]?.answers ?? ''));
  const survey = await postWorkshopSurvey({
    userId,
    accountId,
    company: answerOf(filled.companyName),
    position: answerOf(filled.userName),
    data: surveyAnswers(form.questions),
    workshopCode,
  });
  if (!survey.success) throw failed(survey.msg);
  const punch = await punchIn<PartnerCoupon>({
    userId,
    accountId,
    tenantId,
    company,
    punchPercent: 100,
    position: '',
    evaluation: evaluationOf(form, points),
    location: '',
    workshopCode,
  });
  if (punch.success) return punch.coupon ?? [];
  // Without an answer the user may be checked in all the same.
  const isIn = punch.code === undefined && (await findCheckIn(workshopCode).catch(() => undefined));
  if (!isIn) throw failed(punch.msg);
  return [];
};
