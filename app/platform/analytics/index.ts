import type { PostHog } from 'posthog-react-native';
import { settings } from '#/core/settings';
import type { Analytics, Attributes } from './types';

export type * from './types';

/** Keeps the library from counting anything by itself. */
const quiet = {
  captureAppLifecycleEvents: false,
  capturePushNotificationOpened: false,
  capturePushNotificationSubscriptions: false,
  disableRemoteConfig: true,
  disableSurveys: true,
  preloadFeatureFlags: false,
};

const connect = async () => {
  const library = await import('posthog-react-native');
  return new library.PostHog(settings.analyticsKey, { ...quiet, host: settings.analyticsAddress });
};

let service: Promise<PostHog> | undefined;

const tell = (work: (client: PostHog) => void) => {
  if (!settings.analyticsKey || !settings.analyticsAddress) return;
  service ??= connect();
  service.then(work).catch((error) => console.log('analytics', `${error}`));
};

/** The library accepts only what JSON can express. */
const plain = (attributes: Attributes) => JSON.parse(JSON.stringify(attributes));

const started = new Map<string, number>();

const track: Analytics['track'] = (event, attributes) => tell((client) => client.capture(event, plain(attributes)));

export const analytics: Analytics = {
  track,
  startTimed: (event) => void started.set(event, Date.now()),
  endTimed: (event, attributes) => {
    track(event, { ...attributes, duration: Date.now() - (started.get(event) ?? Date.now()) });
    started.delete(event);
  },
  identify: (userId, properties) => tell((client) => client.identify(userId, plain(properties))),
};
