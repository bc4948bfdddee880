import { onHappening, phoneId, room } from '../simulatedPhone';
import type { NotificationEvent, Push, TagAliasResult } from './types';

export type * from './types';

const tagAliasListeners = new Set<(result: TagAliasResult) => void>();

/** Registers tags or an alias of the phone, and reports the result to the listeners. */
const register = async (change: Omit<TagAliasResult, 'code'> & { add?: boolean }) => {
  const { add: _, ...about } = change;
  const code = await room('push/register', change).then(
    () => 0,
    () => 6002,
  );
  for (const listener of [...tagAliasListeners]) listener({ ...about, code });
};

export const push: Push = {
  init: () => {},
  enableCrashLog: () => {},
  getRegistrationID: async () => phoneId(),
  addTags: ({ sequence, tags }) => void register({ sequence, tags, add: true }),
  setTags: ({ sequence, tags }) => void register({ sequence, tags }),
  setAlias: ({ sequence, alias }) => void register({ sequence, alias }),
  deleteAlias: ({ sequence }) => void register({ sequence, alias: '' }),
  setBadge: ({ appBadge }) => void room('push/badge', { badge: appBadge }).catch(() => {}),
  addNotificationListener: (listener) => onHappening<NotificationEvent>('notification', listener),
  addTagAliasListener: (listener) => {
    tagAliasListeners.add(listener);
    return { remove: () => void tagAliasListeners.delete(listener) };
  },
  addPushMessageListener: (listener) => onHappening('pushMessage', listener),
  addDeepLinkListener: (listener) => onHappening('deepLink', listener),
};
