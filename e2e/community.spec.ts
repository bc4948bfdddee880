/*
 * Drives a browser through cloud management as an installer and checks the doors, cameras, alarms
 * and programme pages shown there. The tests open a page of their own on the isolated world and
 * sign in with one fixed account. From the project list the way leads into cloud management, then
 * either to a programme tab through `openProgramme` or straight to an alarm. Steps inside a test
 * continue on the screen the step before has left, so their order can't be changed.
 */
import { expect, type Page } from '@playwright/test';
import { begin, isolatedWorld, press, project, step, test } from './road';

test.describe('a network with a residential area', () => {
  const sim = isolatedWorld({ site: 'kuma', forEach: true });

  // Begins with the sign-in, so it needs a page on which nobody has signed in yet. It ends on the
  // programme's tab without checking its content; the caller's first expectation does that.
  const openProgramme = async (page: Page, network: string, programme: string) => {
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, network).click();
    await press(page, /^Manage through the cloud/);
    await page.getByRole('tab', { name: programme }).click();
  };

  test('an installer sees to its doors, cameras and gates', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await step(page, 'sees what is wrong', async () => {
      await openProgramme(page, 'Lakeside Campus', 'Community');
      await expect(page.getByRole('tab', { name: 'Open (2)' })).toBeVisible();
      await expect(page.getByText('Ramp (Car park) does not answer.')).toBeVisible();
    });
    await step(page, 'takes it in hand, and looks since when it is', async () => {
      await page.getByRole('button', { name: 'See to it' }).first().click();
      // The count in the label is part of the check: the click waits until a tab reads "In hand
      // (1)", which it does once the notice has been taken over.
      await page.getByRole('tab', { name: 'In hand (1)' }).click();
      await page.getByRole('button', { name: 'Details', exact: true }).click();
      await expect(page.getByRole('heading', { name: 'Ramp' })).toBeVisible();
      // `nth` counts from zero, so this is the second text that reads exactly "Offline"; one alone
      // on the page would not be enough.
      await expect(page.getByText('Offline', { exact: true }).nth(1)).toBeVisible();
    });
    await step(page, 'finds a flat in another building', async () => {
      await press(page, 'Back');
      // The number of doors is left open, so that a change in the world's data doesn't break the
      // way to the list.
      await press(page, /^\d+ Doors/);
      await press(page, 'Choose an area');
      await page.getByRole('dialog').getByRole('radio', { name: '10 Lime' }).click();
      await press(page, '202 Online');
      await expect(page.getByRole('heading', { name: 'Flat 202' })).toBeVisible();
    });
    await step(page, 'looks at the cameras', async () => {
      await press(page, 'Back');
      await page.getByRole('tab', { name: 'Cameras' }).last().click();
      await expect(page.getByText('Playground').first()).toBeVisible();
    });
  });

  test('an alarm among the notices leads to its device', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Lakeside Campus').click();
    await press(page, /^Manage through the cloud/);
    await press(page, /^Community Ramp/);
    await page
      .getByRole('button', { name: /^Find the cause/ })
      .first()
      .click();
    // Both headings are needed: the first tells that the right kind of page is open, the second
    // that it shows the device named in the alarm.
    await expect(page.getByRole('heading', { name: 'Cameras: details' })).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Ramp' })).toBeVisible();
  });

  test('a programme is explained before it is set up', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await step(page, 'reads what guests get', async () => {
      await openProgramme(page, 'City Library', 'Guest Wi-Fi');
      await expect(page.getByRole('heading', { name: 'How it is set up' })).toBeVisible();
    });
    await step(page, 'watches the film', async () => {
      await press(page, 'Guest Wi-Fi in two minutes');
      // Locators of the page don't reach into frames, hence `frameLocator`. This proves that the
      // player is there, not that the film runs.
      await expect(page.frameLocator('iframe').locator('video')).toBeVisible();
    });
    await step(page, 'asks which printers there are', async () => {
      await press(page, 'Back');
      await page.getByRole('tab', { name: 'Cloud printing' }).click();
      await page.getByRole('link', { name: 'Is my printer supported?' }).click();
      await expect(page.getByRole('heading', { name: 'Supported printers' })).toBeVisible();
    });
  });
});
