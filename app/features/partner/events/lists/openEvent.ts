import { navigate } from '#/core/navigation';
import { KIT_KIND, type ScheduleTypeEntry } from '../eventCalls';
import type { ShownSchedule } from '../eventTimes';
import type { VadUserInfo } from '../routes';

type From = {
  /** Whose events these are, when they are not the user's own, and by what the cloud knows him. */
  who?: VadUserInfo;
  userId: string;
  rights: { isCseUser: boolean; hasRightsToPublic: boolean };
  kinds?: ScheduleTypeEntry[];
  refresh: () => void;
};

/** The user's own events can be changed; of others' he sees who came. */
export const openEvent = (event: ShownSchedule, { who, userId, rights, kinds: scheduleType, refresh }: From): void => {
  if (!who) {
    const { isCseUser, hasRightsToPublic } = rights;
    navigate(event.activityType === KIT_KIND ? 'EditTavrin' : 'EditWorkshop', {
      edit: true,
      item: event,
      refresh,
      isCseUser,
      hasRightsToPublic,
      scheduleType,
    });
    return;
  }
  navigate('ScheduleStatistics', {
    name: event.theme,
    workshopCode: event.workshopCode,
    item: event,
    vadUserId: userId,
    isCseUser: who.type === 3,
    isPublish: event.publicMeeting === 1,
    hasRightsToPublic: false,
    vadWorkshopList: true,
    scheduleType,
  });
};
