import { ask } from '#/components/overlay/ask';
import { Canceled } from '#/core/Canceled';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { demandList } from '#/services/cloud/cloudCall';
import {
  checkWorkshopInfo,
  deleteWorkshop,
  getScheduleList,
  getWorkshopCode,
  ownAccount,
  produceWorkshop,
  type ScheduleBody,
  updateWorkshop,
  type WorkshopSchedule,
} from '../eventCalls';
import { type ShownSchedule, withTimes } from '../eventTimes';
import { bodyOf, changesOf, type EventForm, formOf } from './eventForm';

const fail = (key: string, msg = ''): never => {
  throw new Error(sentences(I18n.t(key), msg));
};

const readOwn = async (): Promise<WorkshopSchedule[]> => {
  const families = (['workshop', 'tavrin'] as const).map(async (family) => {
    const { success, msg, data } = await getScheduleList(ownAccount(), family);
    return success ? demandList(data) : fail('Workshop.notSaved', msg);
  });
  return (await Promise.all(families)).flat();
};

/** What the cloud leaves out is nothing, too. */
const isSame = (event: WorkshopSchedule, { userId, ...body }: ScheduleBody) =>
  Object.entries(body).every(([name, value]) => (event[name as keyof WorkshopSchedule] || '') === (value || ''));

/** The code with which visitors check in, and its picture. */
type EventCode = { workshopCode: string; base64: string };

export const readCode = async (workshopCode: string): Promise<EventCode> => {
  const { success, msg, data } = await getWorkshopCode(workshopCode);
  return success && data ? { workshopCode, base64: data } : fail('Workshop.getQRCodeError', msg);
};

/** Makes an event, once: an earlier try may have made it although no answer came. */
export const createEvent = async (body: ScheduleBody): Promise<EventCode> => {
  const find = async () => (await readOwn()).find((event) => isSame(event, body));
  const made = await find();
  if (made) return readCode(made.workshopCode);
  const { success, code, msg, qrcodeBase64, meetingCode } = await produceWorkshop(body);
  if (success && meetingCode && qrcodeBase64) return { workshopCode: meetingCode, base64: qrcodeBase64 };
  const late = code === undefined || success ? await find().catch(() => undefined) : undefined;
  return late ? readCode(late.workshopCode) : fail('Workshop.notSaved', msg);
};

/** Something speaks against the event as it would become, and the user decides. */
const mayOverride = (objection: string) =>
  new Promise<void>((resolve, reject) => {
    ask({
      title: I18n.t('Common.Notice'),
      message: sentences(I18n.t('Workshop.workshopCreateTip'), objection),
      cancelable: false,
      buttons: [
        { text: I18n.t('Common.Cancel'), style: 'cancel', onPress: () => reject(new Canceled()) },
        { text: I18n.t('Common.Confirm'), onPress: resolve },
      ],
    });
  });

type Rules = { isKit?: boolean; mayPublish: boolean };

/** Changes what the user has changed, and gives the event as it is by then. */
export const changeEvent = async (form: EventForm, before: ShownSchedule, rules: Rules): Promise<ShownSchedule> => {
  const find = async () => (await readOwn()).find(({ workshopCode }) => workshopCode === before.workshopCode);
  const found = await find();
  if (!found) return fail('Workshop.eventGone');
  const now = withTimes(found);
  const { isKit } = rules;
  const wanted = { ...formOf(now, isKit), ...changesOf(form, formOf(before, isKit)) };
  const body = bodyOf(wanted, { ...rules, before: now });
  if (isSame(now, body)) return now;
  const check = await checkWorkshopInfo(body);
  if (check.code === undefined) return fail('Workshop.notSaved', check.msg);
  if (!check.success) await mayOverride(check.msg);
  const { success, msg } = await updateWorkshop(body);
  const { userId, ...changed } = body;
  if (!success) {
    const late = await find().catch(() => undefined);
    if (!late || !isSame(late, body)) return fail('Workshop.notSaved', msg);
  }
  return withTimes({ ...now, ...changed, workshopCode: before.workshopCode });
};

export const deleteEvent = async (workshopCode: string): Promise<void> => {
  const { success, msg } = await deleteWorkshop(workshopCode);
  if (success) return;
  const left = await readOwn().catch(() => undefined);
  if (!left || left.some((event) => event.workshopCode === workshopCode)) fail('Workshop.deleteFailed', msg);
};
