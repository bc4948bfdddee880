/*
 * Sets up a VPN through the cloud, adds users, and then connects a simulated phone with the data
 * that were copied. The copied text links the two halves: it is taken from the phone's clipboard,
 * split into its fields and handed to the phone's VPN. Afterwards the key is changed over a slow
 * connection, to see whether the data for the users follow. The steps share one page and must keep
 * their order.
 */
import { expect } from '@playwright/test';
import { begin, field, isolatedWorld, openTool, phone, press, project, step, test } from './road';

test.describe('the VPN of a network', () => {
  const sim = isolatedWorld({ speed: 5 });

  test('an employee at home reaches the office', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    // Applies to actions such as clicks and filling in; `expect` has its own time limit.
    page.setDefaultTimeout(25000);
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await project(page, 'Riverside Clinic').click();
    await press(page, /^Manage through the cloud/);

    await step(page, 'finds that no user can connect yet', async () => {
      await openTool(page, 'VPN');
      await expect(page.getByRole('switch', { name: 'VPN for people outside' })).toBeDisabled();
    });
    await step(page, 'begins', () => press(page, 'Set it up'));
    await step(page, 'is told that a key is missing', async () => {
      await press(page, 'Next');
      // The filter picks out the message about the key, even if the page has other alerts.
      await expect(page.getByRole('alert').filter({ hasText: /^Enter a pre-shared key/ })).toBeVisible();
    });
    await step(page, 'makes up a key', async () => {
      await field(page, /^Pre-shared key/).fill('River-Key-2026');
      await press(page, 'Next');
    });
    await step(page, 'adds the employee as a user', async () => {
      await press(page, 'Add a user');
      await field(page, /^User name/).fill('ann');
      await field(page, /^Password/).fill('Ann-2026');
    });
    await step(page, 'sees the user in the list', async () => {
      // Confirms the form that the previous step filled in and left open.
      await press(page, 'OK');
      await expect(page.getByRole('button', { name: 'ann', exact: true })).toBeVisible();
    });
    await step(page, 'switches it on', async () => {
      await press(page, 'Save');
      await expect(page.getByRole('heading', { name: 'The VPN is on' })).toBeVisible();
    });
    await step(page, 'gets the data for the user', async () => {
      await press(page, 'Data for the users');
      await expect(page.getByText('198.51.100.27').last()).toBeVisible();
      await expect(page.getByText("may have changed the server's address")).toBeVisible();
      // `toHaveCount(0)` demands that the password is nowhere in the page, not merely out of
      // sight.
      await expect(page.getByText('Ann-2026')).toHaveCount(0);
    });
    await step(page, 'copies them', async () => {
      await press(page, 'Copy');
      await expect(page.getByText('Copied')).toBeVisible();
    });
    await step(page, 'adds another user, who is still there later', async () => {
      await press(page, 'Add a user');
      await field(page, /^User name/).fill('ben');
      await field(page, /^Password/).fill('Ben-2026');
      await press(page, 'OK');
      await expect(page.getByRole('heading', { name: 'ben' })).toBeVisible();
      // Leaves the page and opens it again, so the second user must come from more than what was
      // just drawn.
      await page.goBack();
      await press(page, 'Data for the users');
      await expect(page.getByRole('heading', { name: 'ben' })).toBeVisible();
    });

    // The copy was made before the second user was added, so it holds the data of `ann`.
    const { text } = await phone(page, 'clipboard');
    // With the `m` flag, `^` and `$` match at each line: `User name: ann` gives `ann`. A missing
    // line gives undefined.
    const typed = (name: string) => new RegExp(`^${name}: (.*)$`, 'm').exec(text)?.[1];
    const data = {
      server: typed('Server'),
      key: typed('Pre-shared key'),
      user: typed('User name'),
      password: typed('Password'),
    };
    expect(await phone(page, 'vpn', data)).toMatchObject({ address: '192.168.1.2', network: 'Riverside Clinic' });

    await step(page, 'gives it another key, and finds it at once in the data for the users', async () => {
      // Two presses of `Back`; the words only label the rounds and are not used.
      for (const _ of ['data', 'wizard']) await press(page, 'Back');
      await press(page, /^Basic settings/);
      await field(page, /^Pre-shared key/).fill('Other-Key-2026');
      // Slow down the connection.
      await page.route(/\/cloud\//, async (route) => {
        await page.waitForTimeout(800);
        await route.continue();
      });
      await press(page, 'Save');
      await press(page, 'Data for the users');
      await press(page, /^Pre-shared key/);
      await expect(page.getByText('Other-Key-2026')).toBeVisible();
      // Handlers may still be waiting at this point, and their late errors must not fail the test.
      await page.unrouteAll({ behavior: 'ignoreErrors' });
    });
  });
});
