import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
import { onNative, tellNative } from '../nativeModule';
import { storage } from '../storage';
import type { NotificationEvent, Push, TagAliasResult } from './types';

export type * from './types';

/** The push service's own registration, by which it addresses phones in groups or by account. */
type PushModule = {
  init(): void;
  enableCrashLog(): void;
  addTags(request: object): void;
  setTags(request: object): void;
  setAlias(request: object): void;
  deleteAlias(request: object): void;
};
const NAME = 'PushModule';

const LAST_OPENED_KEY = 'openedMessage';

/** Does nothing in builds without the service. They still show and open notifications, but belong to no group. */
const withModule = (work: (module: PushModule) => void) => tellNative(NAME, work);

/** On an iPhone, the data of services other than Expo's comes with the trigger. */
const extrasOf = ({ content, trigger }: Notifications.NotificationRequest) =>
  content.data ?? (trigger && 'payload' in trigger ? trigger.payload : undefined) ?? {};

const eventOf = (type: NotificationEvent['type'], { request }: Notifications.Notification): NotificationEvent => ({
  type,
  extras: extrasOf(request),
});

export const push: Push = {
  init: () => {
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: true,
      }),
    });
    Notifications.requestPermissionsAsync().catch((error) => console.log('push', error));
    withModule((module) => module.init());
  },
  enableCrashLog: () => withModule((module) => module.enableCrashLog()),
  getRegistrationID: async () => `${(await Notifications.getDevicePushTokenAsync()).data}`,
  addTags: (request) => withModule((module) => module.addTags(request)),
  setTags: (request) => withModule((module) => module.setTags(request)),
  setAlias: (request) => withModule((module) => module.setAlias(request)),
  deleteAlias: (request) => withModule((module) => module.deleteAlias(request)),
  setBadge: ({ appBadge }) => {
    // Android counts by itself, and would delete all messages at 0.
    if (Platform.OS === 'android') return;
    Notifications.setBadgeCountAsync(appBadge).catch((error) => console.log('push', error));
  },
  addNotificationListener: (listener) => {
    const arrivals = Notifications.addNotificationReceivedListener((notification) =>
      listener(eventOf('arrived', notification)),
    );
    const open = ({ notification }: Notifications.NotificationResponse) => {
      Notifications.clearLastNotificationResponse();
      void storage.setItem(LAST_OPENED_KEY, notification.request.identifier).catch(() => {});
      listener(eventOf('opened', notification));
    };
    const openings = Notifications.addNotificationResponseReceivedListener(open);
    // A message that started the application was opened before there was a listener. Android reports it again at each
    // later start after the phone has ended the application in the background.
    const lastResponse = Notifications.getLastNotificationResponse();
    const openIfNew = async (response: Notifications.NotificationResponse) => {
      const lastOpenedId = await storage.getItem(LAST_OPENED_KEY).catch(() => null);
      if (response.notification.request.identifier !== lastOpenedId) open(response);
    };
    if (lastResponse) void openIfNew(lastResponse);
    return {
      remove: () => {
        arrivals.remove();
        openings.remove();
      },
    };
  },
  addTagAliasListener: (listener) => onNative<TagAliasResult>(NAME, 'tagAliasResult', listener),
  addPushMessageListener: (listener) =>
    Platform.OS === 'android' ? onNative(NAME, 'pushMessage', listener) : { remove: () => {} },
  addDeepLinkListener: (listener) =>
    Platform.OS === 'android' ? onNative(NAME, 'deepLink', listener) : { remove: () => {} },
};
