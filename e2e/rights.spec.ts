import { expect, type Page } from '@playwright/test';
import type { Device } from '../simulator/world';
import { answer, begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

test.describe('a project shared with a colleague', () => {
  const sim = isolatedWorld({ forEach: true });
  const HOTEL = 'Harbor View Hotel';
  const COLLEAGUE = 'colleague@example.com';
  const question = (page: Page) => page.getByRole('alertdialog');

  const share = (privilege: 'READ' | 'WRITE') => {
    const hotel = sim.world.networks.find(({ name }) => name === HOTEL);
    const colleague = sim.world.accounts.find(({ account }) => account === COLLEAGUE);
    if (!hotel || !colleague) throw new Error('They are gone.');
    hotel.shares = [{ accountId: colleague.id, privilege, shareCode: '', since: 0 }];
    return hotel.shares;
  };
  const openHotel = async (page: Page, account: string) => {
    await begin(page, 'intl', account, 'Network-2026');
    if (account === COLLEAGUE) await page.getByRole('tab', { name: /^Shared with me/ }).click();
    await project(page, HOTEL).click();
    await press(page, /^Manage through the cloud/);
  };

  test('its owner learns that an old invitation gives the right back, and who sees it where', async ({ browser }) => {
    const shares = share('WRITE');
    const page = await browser.newPage({ baseURL: sim.url });
    await openHotel(page, 'installer@example.com');
    await step(page, 'lets him only look from now on', async () => {
      await openTool(page, 'Share the project');
      await press(page, new RegExp(`^${COLLEAGUE}`));
      await page.getByRole('radio', { name: /^View only/ }).click();
      await press(page, 'Save');
      await expect(question(page)).toContainText('the old invitation');
    });
    await step(page, 'does so all the same', async () => {
      await answer(page, 'Save');
      await expect(page.getByRole('button', { name: new RegExp(`^${COLLEAGUE}.*View only`) })).toBeVisible();
      expect(shares[0]?.privilege).toBe('READ');
    });
    await step(page, 'reads which application the customer needs', async () => {
      await press(page, /^Hand over to the customer/);
      await expect(page.getByText("in the installers' application")).toBeVisible();
    });
  });

  test('he may only look, until its owner lets him do more', async ({ browser }) => {
    test.slow();
    share('READ');
    const filter = { type: 'deny', macList: [{ mac: 'a4:5e:60:12:34:56', name: 'Old till' }] };
    Object.assign(sim.world.lans.find(({ id }) => id === 'hotel')?.documents ?? {}, { wirelessMacFilter: filter });
    const page = await browser.newPage({ baseURL: sim.url });
    await openHotel(page, COLLEAGUE);
    await answer(page, 'Got it');
    await step(page, 'looks at the Wi-Fi for guests', async () => {
      await press(page, /HarborView-Guest/);
      await expect(field(page, /^Wi-Fi name/)).not.toBeEditable();
    });
    await step(page, 'looks who is kept off the Wi-Fi', async () => {
      await press(page, 'Back');
      await openTool(page, 'Allow and deny');
      await press(page, /^All of this network's Wi-Fis/);
      await expect(page.getByText('change nothing')).toBeVisible();
      await expect(page.getByText('Old till')).toBeVisible();
    });
    await step(page, 'can’t restart a camera', async () => {
      await press(page, 'Back');
      await press(page, 'Back');
      await press(page, 'Cameras');
      await press(page, /^Entrance camera/);
      await expect(page.getByText('change nothing')).toBeVisible();
      await expect(page.getByRole('button', { name: 'Restart the camera' })).toBeHidden();
    });
    await step(page, 'can’t restart the power of a port', async () => {
      await press(page, 'Back');
      await press(page, 'Back');
      await press(page, /^Switches, /);
      await press(page, /Core switch/);
      await press(page, 'Show all ports');
      await page
        .getByRole('button', { name: /^Restart PoE/ })
        .first()
        .click();
      await expect(question(page)).toContainText('may not do this');
    });
    await step(page, 'sees an alarm, but can’t delete it', async () => {
      await answer(page, 'OK');
      await press(page, 'Back');
      await press(page, 'Back');
      const isPoint = ({ networkId, productType }: Device) => networkId === 'harborview0001' && productType === 'KIV';
      Object.assign(sim.world.devices.find(isPoint) ?? {}, { status: 'OFF', documents: { fault: ['B'] } });
      await press(page, 'Load again');
      await press(page, /^Device offline/);
      await expect(page.getByRole('button', { name: 'Find the cause' }).first()).toBeVisible();
      await expect(page.getByRole('button', { name: 'Delete' })).toBeHidden();
    });
    await step(page, 'has more rights once the page is read again', async () => {
      await press(page, 'Back');
      share('WRITE');
      await press(page, 'Load again');
      await expect(async () => {
        // The page was still being read.
        if (await question(page).isVisible()) await answer(page, 'OK');
        await openTool(page, 'Restart');
        await expect(question(page)).toContainText('Restart', { timeout: 1000 });
      }).toPass();
    });
  });
});
