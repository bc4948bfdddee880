import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { askBefore } from '#/components/overlay/askBefore';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { back, navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getEnrollmentCode, getScheduleStatistics, ownAccount, type ScheduleTypeEntry } from '../eventCalls';
import type { ShownSchedule } from '../eventTimes';
import { kindName } from '../kinds';
import { EVENTS_KEY } from '../lists/useEvents';
import { SignedInScreen } from '../SignedInScreen';
import { EventFields } from './EventFields';
import { EventPages } from './EventPages';
import { formOf } from './eventForm';
import { changeEvent, deleteEvent, readCode } from './saveEvent';
import { useEventForm } from './useEventForm';

type Props = {
  /** The screen's route key. */
  from: string;
  item: ShownSchedule;
  kinds: ScheduleTypeEntry[];
  isKit?: boolean;
  rights: { isCseUser: boolean; hasRightsToPublic: boolean };
  refresh?: () => void;
};

/**
 * Shows a form on which the user changes or deletes one of his events, with the numbers of its visitors and
 * registrations. After saving, the page with the event's QR code opens above the form.
 */
export function ExistingEvent({ from, item, kinds, isKit, rights, refresh }: Props) {
  const t = I18n.t;
  const { hasRightsToPublic: mayPublish } = rights;
  const { workshopCode } = item;
  /** The event as it is in the cloud. */
  const [savedEvent, setSavedEvent] = useState(item);
  const rules = { isKit, mayPublish, before: savedEvent };
  const { form, setForm, isChanged, fields, ifValid } = useEventForm(() => formOf(item, isKit), rules);

  const { data: visits } = useRead([EVENTS_KEY, 'visits', workshopCode], () =>
    getScheduleStatistics(ownAccount(), workshopCode, 1, 1),
  );
  const { data: registrations } = useRead([EVENTS_KEY, 'registered', workshopCode, `${mayPublish}`], async () =>
    mayPublish ? getEnrollmentCode(workshopCode) : { success: true, count: undefined },
  );

  const [earlierSave] = useState({});
  const save = useWrite(
    async () => {
      const currentEvent = await changeEvent(form, savedEvent, { isKit, mayPublish }, earlierSave);
      setSavedEvent(currentEvent);
      setForm(formOf(currentEvent, isKit));
      refresh?.();
      return { ...(await readCode(workshopCode)), activityType: currentEvent.activityType };
    },
    [EVENTS_KEY],
    (code) => navigate('QRCode', { ...code, typeName: kindName(kinds, code.activityType) }),
  );

  /** Deletes the event, tells the user, and then leaves the page. */
  const remove = useWrite(
    () => deleteEvent(workshopCode),
    [EVENTS_KEY],
    () => {
      const leave = () => {
        refresh?.();
        back({ key: from });
      };
      ask({
        title: t('Common.Notice'),
        message: t('Common.deleteSucceeded'),
        cancelable: false,
        buttons: [{ text: t('Common.Confirm'), onPress: leave }],
      });
    },
  );
  const askToDelete = () =>
    askBefore(
      { title: t('Workshop.deleteAsk', { theme: savedEvent.theme }), message: t('Workshop.deleteNote') },
      remove.run,
    );
  useHeader({
    title: t('Workshop.editEvent'),
    subtitle: savedEvent.theme,
    onBack: useWayBack({ key: from }, isChanged && !save.isBusy),
    right: { label: t('common.delete'), icon: 'shanchu', disabled: save.isBusy || remove.isBusy, onPress: askToDelete },
  });

  const openStatistics = (list: 'enrolment' | 'attendance') =>
    navigate('ScheduleStatistics', {
      list,
      name: form.theme,
      workshopCode,
      item: savedEvent,
      ...rights,
      vadUserId: undefined,
      vadWorkshopList: false,
      // Registrations stay visible when the event is no longer public.
      isPublish: savedEvent.publicMeeting === 1 || !!registrations?.count,
      scheduleType: kinds,
    });
  return (
    <SignedInScreen
      isLocked={save.isBusy}
      foot={
        <Button type="primary" loading={save.isBusy} disabled={remove.isBusy} onPress={() => ifValid(save.run)}>
          {t('Workshop.saveAndShow')}
        </Button>
      }
    >
      <EventPages
        event={savedEvent}
        visitors={visits?.count}
        registered={registrations?.count}
        showsRegistered={mayPublish}
        onPressStatistics={openStatistics}
      />
      <EventFields {...{ kinds, isKit, mayPublish }} {...fields} isVisited={!!visits?.count} />
    </SignedInScreen>
  );
}
