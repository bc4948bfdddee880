import { ask } from '#/components/overlay/ask';
import { Canceled } from '#/core/changes/Canceled';
import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { type EarlierSave, noteIfAnswered } from '#/core/changes/noteIfAnswered';
import { type ChangeProgress, runSteps } from '#/core/changes/runSteps';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { demandList } from '#/services/cloud/cloudCall';
import { failsWith } from '../../failsWith';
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

const readOwnEvents = async (): Promise<WorkshopSchedule[]> => {
  const families = (['workshop', 'tavrin'] as const).map(async (family) =>
    demandList((await ensureSuccess(getScheduleList(ownAccount(), family))).data),
  );
  return (await Promise.all(families)).flat();
};

const findEvent = async (code: string) => (await readOwnEvents()).find(({ workshopCode }) => workshopCode === code);

/** Returns whether an event has all values of `body`. The cloud leaves out empty fields. */
const isSame = (event: WorkshopSchedule, { userId, ...body }: ScheduleBody) =>
  Object.entries(body).every(([name, value]) => (event[name as keyof WorkshopSchedule] || '') === (value || ''));

/** The code with which visitors check in, and its picture. */
type EventCode = { workshopCode: string; base64: string };

export const readCode = async (workshopCode: string): Promise<EventCode> => {
  const { data } = await failsWith('Workshop.getQRCodeError', ensureSuccess(getWorkshopCode(workshopCode)));
  if (!data) throw new Error(I18n.t('Workshop.getQRCodeError'));
  return { workshopCode, base64: data };
};

export const deleteEvent = (workshopCode: string): Promise<void> =>
  failsWith(
    'Workshop.deleteFailed',
    makeChange(
      () => ensureSuccess(deleteWorkshop(workshopCode)),
      async () => !(await findEvent(workshopCode)),
    ),
  );

/** How far the creation of an event has come. It is kept as long as its form is open. */
export type EventCreation = ChangeProgress & { code?: Partial<EventCode> };

/**
 * Creates an event, and returns its code with the QR picture. `creation` belongs to the form, so that a repeated try
 * doesn't create a second one. If no answer comes, looks whether there is such an event now with a new code: an equal
 * one may have been there before.
 */
export const createEvent = async (creation: EventCreation, body: ScheduleBody): Promise<EventCode> => {
  /**
   * Returns the steps to create the event and then to read its QR picture. If the user wants another event after a
   * failure, the first one is deleted again.
   */
  const planSteps = async () => {
    const oldCodes = (await readOwnEvents()).map(({ workshopCode }) => workshopCode);
    const produce = async () => {
      const { meetingCode, qrcodeBase64 } = await failsWith('Workshop.notSaved', ensureSuccess(produceWorkshop(body)));
      creation.code = { workshopCode: meetingCode, base64: qrcodeBase64 };
    };
    const isMade = async () => {
      const event = (await readOwnEvents()).find(
        (schedule) => !oldCodes.includes(schedule.workshopCode) && isSame(schedule, body),
      );
      creation.code = event && { workshopCode: event.workshopCode };
      return !!event;
    };
    const readPicture = async () => {
      if (!creation.code?.base64) creation.code = await readCode(`${creation.code?.workshopCode}`);
    };
    const undo = { run: () => deleteEvent(`${creation.code?.workshopCode}`) };
    return [{ run: produce, isDone: isMade, undo }, { run: readPicture }];
  };
  await runSteps(creation, body, planSteps);
  return creation.code as EventCode;
};

/** Asks the user whether to save the event despite the cloud's objection. Throws `Canceled` if the user gives up. */
const askToOverride = (objection: string) =>
  new Promise<void>((resolve, reject) => {
    ask({
      title: I18n.t('Common.Notice'),
      message: sentences(I18n.t('Workshop.workshopCreateTip'), objection),
      buttons: [
        { text: I18n.t('Common.Cancel'), style: 'cancel', onPress: () => reject(new Canceled()) },
        { text: I18n.t('Common.Confirm'), onPress: resolve },
      ],
    });
  });

/** Returns the cloud's objection to a change, or an empty text. */
const readObjection = async (body: ScheduleBody): Promise<string> => {
  try {
    await ensureSuccess(checkWorkshopInfo(body));
    return '';
  } catch (error) {
    if (error instanceof Refused) return error.message;
    throw error;
  }
};

type Rules = { isKit?: boolean; mayPublish: boolean };

/**
 * Changes an event, and returns it as it is then. Writes only what the user has changed, so that changes from another
 * phone stay; after a save without an answer, the whole form. If the cloud objects, asks him first. Throws if the event
 * has been deleted. `before`: the event when the form was opened or last saved.
 */
export const changeEvent = async (
  form: EventForm,
  before: ShownSchedule,
  rules: Rules,
  earlierSave: EarlierSave = {},
): Promise<ShownSchedule> => {
  const { workshopCode } = before;
  const storedEvent = await findEvent(workshopCode);
  if (!storedEvent) throw new Error(I18n.t('Workshop.eventGone'));
  const currentEvent = withTimes(storedEvent);
  const { isKit } = rules;
  const changes = changesOf(form, formOf(earlierSave.isUnanswered ? currentEvent : before, isKit));
  const newForm = { ...formOf(currentEvent, isKit), ...changes };
  const body = bodyOf(newForm, { ...rules, before: currentEvent });
  if (isSame(currentEvent, body)) {
    earlierSave.isUnanswered = false;
    return currentEvent;
  }

  const objection = await readObjection(body);
  if (objection) await askToOverride(objection);
  const isChanged = async () => {
    const event = await findEvent(workshopCode);
    return !!event && isSame(event, body);
  };
  const change = makeChange(() => ensureSuccess(updateWorkshop(body)), isChanged);
  await noteIfAnswered(earlierSave, failsWith('Workshop.notSaved', change));
  const { userId, ...changedFields } = body;
  return withTimes({ ...currentEvent, ...changedFields, workshopCode });
};
