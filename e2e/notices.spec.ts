import { expect } from '@playwright/test';
import { begin, isolatedWorld, press, project, step, test } from './road';

test.describe('notices', () => {
  const sim = isolatedWorld();

  test('an access point goes off: its notice comes, and leads to the reason', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'looks after a network in which all is well', async () => {
      await project(page, 'Cedar Lane Villa').click();
      await press(page, /^Manage through the cloud/);
      await expect(page.getByRole('button', { name: /^Devices online 2\/2/ })).toBeVisible();
    });
    await step(page, 'is told that an access point has gone off', async () => {
      const point = sim.world.devices.find(({ hostName }) => hostName === 'Upstairs');
      Object.assign(point ?? {}, { status: 'OFF', documents: { fault: ['B'] } });
      await press(page, 'Load again');
      await press(page, /^Device offline/);
      await expect(page.getByText(/^Device: Upstairs/)).toBeVisible();
    });
    await step(page, 'has the reason looked for', async () => {
      await press(page, 'Find the cause');
      await expect(page.getByText('It gets no IP address')).toBeVisible();
    });
    await step(page, 'deletes the notice', async () => {
      await press(page, 'Back');
      await press(page, 'Delete');
      await expect(page.getByText('No notices')).toBeVisible();
    });
  });
});
