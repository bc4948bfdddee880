import type { PostHog } from 'posthog-react-native';
import { settings } from '#/core/settings';
import type { Analytics, Attributes } from './types';

export type * from './types';

/** Keeps the library from counting anything by itself. */
const silentOptions = {
  captureAppLifecycleEvents: false,
  capturePushNotificationOpened: false,
  capturePushNotificationSubscriptions: false,
  disableRemoteConfig: true,
  disableSurveys: true,
  preloadFeatureFlags: false,
};

const connect = async () => {
  const library = await import('posthog-react-native');
  return new library.PostHog(settings.analyticsKey, { ...silentOptions, host: settings.analyticsAddress });
};

let service: Promise<PostHog> | undefined;

/** Runs the work with the service, unless the settings lack it. */
const withService = (work: (client: PostHog) => void) => {
  if (!settings.analyticsKey || !settings.analyticsAddress) return;
  service ??= connect();
  service.then(work).catch((error) => console.log('analytics', `${error}`));
};

/** The library accepts only what JSON can express. */
const toPlain = (attributes: Attributes) => JSON.parse(JSON.stringify(attributes));

const startTimes = new Map<string, number>();

const track: Analytics['track'] = (event, attributes) =>
  withService((client) => client.capture(event, toPlain(attributes)));

export const analytics: Analytics = {
  track,
  startTimed: (event) => void startTimes.set(event, Date.now()),
  endTimed: (event, attributes) => {
    track(event, { ...attributes, duration: Date.now() - (startTimes.get(event) ?? Date.now()) });
    startTimes.delete(event);
  },
  identify: (userId, properties) => withService((client) => client.identify(userId, toPlain(properties))),
};
