import { navigate } from '#/core/navigation';
import { KIT_KIND, type ScheduleTypeEntry } from '../eventCalls';
import type { ShownSchedule } from '../eventTimes';
import type { VadUserInfo } from '../routes';

type EventListContext = {
  /** The organiser, unless he is the user. */
  organiser?: VadUserInfo;
  /** The organiser's account. */
  userId: string;
  rights: { isCseUser: boolean; hasRightsToPublic: boolean };
  kinds?: ScheduleTypeEntry[];
  refresh: () => void;
};

/** The `type` of an organiser. */
const CUSTOMER_ENGINEER = 3;

/**
 * Opens an event. The user's own opens in the form that changes it. Of another organiser's event (`organiser`), he only
 * sees how many people have registered and come.
 */
export const openEvent = (
  event: ShownSchedule,
  { organiser, userId, rights, kinds: scheduleType, refresh }: EventListContext,
): void => {
  if (!organiser) {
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
    isCseUser: organiser.type === CUSTOMER_ENGINEER,
    isPublish: event.publicMeeting === 1,
    hasRightsToPublic: false,
    vadWorkshopList: true,
    scheduleType,
  });
};
