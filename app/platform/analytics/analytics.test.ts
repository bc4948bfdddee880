import { configure } from '#/core/settings';
import { analytics } from './index';

const mockSent: unknown[][] = [];

jest.mock('posthog-react-native', () => ({
  PostHog: class {
    constructor(key: string, { host }: { host: string }) {
      mockSent.push([key, host]);
    }
    capture = (...event: unknown[]) => void mockSent.push(event);
    identify = (...user: unknown[]) => void mockSent.push(user);
  },
}));

const settled = () => new Promise((resolve) => setTimeout(resolve, 10));

test('nothing is counted without a key; with one, everything in its order', async () => {
  analytics.track('before', {});
  await settled();
  expect(mockSent).toEqual([]);

  configure({ analyticsKey: 'key', analyticsAddress: 'https://count.example.com' });
  analytics.identify('u1', { edition: 'intl' });
  analytics.startTimed('visit');
  await settled();
  analytics.endTimed('visit', { page: 'Home' });
  await settled();
  expect(mockSent).toEqual([
    ['key', 'https://count.example.com'],
    ['u1', { edition: 'intl' }],
    ['visit', { page: 'Home', duration: expect.any(Number) }],
  ]);
});
