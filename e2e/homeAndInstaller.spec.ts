import { expect, type Page } from '@playwright/test';
import {
  acknowledge,
  answer,
  begin,
  field,
  isolatedWorld,
  open,
  openTool,
  phone,
  press,
  project,
  signIn,
  step,
  test,
} from './road';

test.describe('a home owner and his installer', () => {
  const sim = isolatedWorld();
  const HOME = 'Birch Road 7';
  const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();
  const openSharing = async (page: Page) => {
    await expect(page.getByRole('status').filter({ hasText: 'Everything is online' })).toBeVisible();
    await press(page, /^Sofia Berg/);
    await press(page, 'Share this home');
  };
  const openProject = async (page: Page) => {
    await project(page, HOME).click();
    await press(page, /^Manage through the cloud/);
  };
  const guests = () =>
    sim.world.lans
      .find(({ id }) => id === 'home')
      ?.documents.wireless.ssidList.find(({ wlanId }: { wlanId: string }) => wlanId === '8');

  test('look after the same Wi-Fi, as long as the owner wants', async ({ browser }) => {
    test.slow();
    const [owner, installer] = await Promise.all([1, 2].map(() => browser.newPage({ baseURL: sim.url })));
    if (!owner || !installer) return;
    for (const page of [owner, installer]) page.setDefaultTimeout(25000);

    await step(owner, 'the owner lets him in', async () => {
      await open(owner, 'homeIntl');
      await press(owner, 'Sign in');
      await signIn(owner, 'owner@example.com', 'Network-2026');
      await openSharing(owner);
      await owner.getByRole('radio', { name: /^Installer/ }).click();
      await press(owner, 'Copy invitation');
      await expect(owner.getByText('Copied.')).toBeVisible();
    });
    const { text } = await phone(owner, 'clipboard');
    await step(installer, 'the installer accepts the home', async () => {
      await begin(installer, 'intl', 'installer@example.com', 'Network-2026');
      await phone(installer, 'clipboard', { text });
      await installer.reload();
      await press(installer, 'Accept the project');
    });
    await step(installer, 'he sees it from his side', async () => {
      await openProject(installer);
      await expect(installer.getByRole('button', { name: /^Devices online ?2\/2/ })).toBeVisible();
    });
    await step(installer, 'it is not his to hand over', async () => {
      await openTool(installer, 'Hand over to the customer');
      await acknowledge(installer, 'Only its owner');
    });

    await step(installer, 'he looks at the Wi-Fi for guests', async () => {
      await openTool(installer, 'Wi-Fi');
      await press(installer, /^BirchRoad7-Guests/);
      await expect(field(installer, 'Name')).toHaveValue('BirchRoad7-Guests');
    });
    await step(owner, 'meanwhile the owner gives it another name', async () => {
      await press(owner, 'Back');
      await press(owner, 'Close');
      await openTab(owner, 'Family');
      await press(owner, /^Guest Wi-Fi/);
      await field(owner, 'Wi-Fi name').fill('Welcome');
      await press(owner, 'Save');
      await answer(owner, 'OK');
    });
    await step(installer, 'the installer only changes the password', async () => {
      await field(installer, 'Password').fill('from-the-installer');
      await press(installer, 'Save');
      await acknowledge(installer, 'The Wi-Fi settings are saved');
    });
    expect(guests()).toMatchObject({ ssidName: 'Welcome', password: 'from-the-installer' });

    await step(installer, 'he keeps a phone off the Wi-Fi', async () => {
      await press(installer, /^Clients now/);
      await press(installer, /^Mia's phone/);
      await press(installer, 'Block on all Wi-Fis');
      await answer(installer, 'Block');
      await expect(installer.getByText('Blocked', { exact: true })).toBeVisible();
    });
    await step(owner, 'the owner lets it in again', async () => {
      await press(owner, /^Kept off my Wi-Fi/);
      await press(owner, /^Let Mia/);
      await expect(owner.getByText('Everybody with the password may join')).toBeVisible();
    });

    await step(owner, 'the work is done', async () => {
      await press(owner, 'Back');
      await openTab(owner, 'Home');
      await openSharing(owner);
      await press(owner, 'Stop sharing with installer@example.com');
      await answer(owner, 'Stop');
      await expect(owner.getByText('No longer shared')).toBeVisible();
    });
    await step(installer, 'the installer can no longer open the home', async () => {
      await press(installer, 'Back');
      // The home's own page may lead to the list by itself, just before this press.
      const back = installer.getByRole('button', { name: 'Back', exact: true }).last();
      await back.click({ timeout: 3000 }).catch(() => undefined);
      await expect(installer.getByText(`${HOME} is no longer shared with you`)).toBeVisible();
      await expect(project(installer, HOME)).toBeHidden();
    });
  });
});
