import { readFile } from 'node:fs/promises';
import { expect, type Page, type Route } from '@playwright/test';
import { acknowledge, begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

/** The web page, a map or the report, on the screen in front. */
const inside = (page: Page) => page.frameLocator('iframe').last();

/** Waits for a page of the report with this text. */
const seesPage = (page: Page, text: string | RegExp) =>
  expect(inside(page).getByRole('img', { name: text }).first()).toBeVisible({ timeout: 40000 });

test.describe('delivery report', () => {
  const sim = isolatedWorld();

  const openReport = async (page: Page) => {
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, 'Delivery report');
    await expect(inside(page).getByText('Office gateway')).toBeVisible();
    await press(page, 'See the report');
    await seesPage(page, 'Maple Street Office');
  };

  test('a delivery report with its pictures as a file', async ({ browser }) => {
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    const logo = await page.getByRole('heading', { name: 'Projects' }).screenshot();
    await step(page, 'sees the report of a finished project', () => openReport(page));
    await step(page, 'gives it a title', async () => {
      await press(page, 'Change');
      await field(page, 'Title').fill('Wi-Fi for Maple Street');
      await field(page, 'About the project').fill('Five rooms, one network.');
    });
    await step(page, 'puts the company’s logo on it', async () => {
      const chooser = page.waitForEvent('filechooser');
      await press(page, 'Choose a logo');
      await (await chooser).setFiles({ name: 'logo.png', mimeType: 'image/png', buffer: logo });
      await expect(page.getByRole('img', { name: 'Logo' })).toHaveJSProperty('complete', true);
    });
    await step(page, 'names who can be asked', async () => {
      await press(page, 'Add a member');
      await press(page, 'OK');
      await expect(page.getByText('Fill this in.')).toBeVisible();
      await field(page, /^Name/).fill('Ana <Silva>');
      const isAdding = /"POST","route":"[^"]*team\/info/;
      await page.route(/proxy/, (ask) =>
        isAdding.test(ask.request().postData() ?? '')
          ? ask.fulfill({ json: { code: 5, msg: 'Only letters' } })
          : ask.fallback(),
      );
      await press(page, 'OK');
      const refusal = page.getByText('Only letters');
      await expect(refusal).toBeVisible();
      await field(page, /^Name/).fill('Ana Silva');
      await expect(refusal).toBeHidden();
      await page.unroute(/proxy/);
      await field(page, 'Role').fill('Project manager');
      await press(page, 'OK');
      await expect(page.getByText('Ana Silva')).toBeVisible();
    });
    await step(page, 'leaves too early, and finds his words again', async () => {
      const isSave = /"PUT","route":"[^"]*title\/info/;
      let leave = () => {};
      const left = new Promise<void>((resolve) => {
        leave = resolve;
      });
      const refuse = async (ask: Route) => {
        if (!isSave.test(ask.request().postData() ?? '')) return ask.fallback();
        await left;
        await ask.fulfill({ json: { code: 5, msg: 'busy' } });
      };
      await page.route(/proxy/, refuse);
      await press(page, 'Save');
      await press(page, 'Back');
      leave();
      await acknowledge(page, 'Not everything could be saved.');
      await page.unroute(/proxy/, refuse);
      await press(page, 'Change');
      await expect(field(page, 'About the project')).toHaveValue('Five rooms, one network.');
    });
    await step(page, 'saves it', async () => {
      await press(page, 'Save');
      await expect(page.getByText('Saved', { exact: true })).toBeVisible();
    });
    await step(page, 'sees the new report', async () => {
      await press(page, 'Back');
      await seesPage(page, /Wi-Fi for Maple Street.*Five rooms, one network/);
      await seesPage(page, /Your team.*Ana Silva/);
    });
    await step(page, 'hands it over', async () => {
      await press(page, 'Hand over');
      await press(page, 'WhatsApp');
      const download = page.waitForEvent('download');
      await press(page, 'Save on this computer');
      const file = await download;
      expect(file.suggestedFilename()).toBe('Wi-Fi for Maple Street.pdf');
      const text = await readFile(await file.path(), 'latin1');
      expect(text).toMatch(/^%PDF-.*\/Subtype\/Image.*%%EOF/s);
    });
  });

  test('the cameras of the site are added by hand', async ({ browser }) => {
    // The cloud's own zone is another.
    const page = await browser.newPage({ baseURL: sim.url, timezoneId: 'Pacific/Auckland' });
    await begin(page, 'default', '19900000001', 'Network-2026');
    await step(page, 'is told of the cameras', async () => {
      await project(page, 'Maple Street Office').click();
      await press(page, /^Manage through the cloud/);
      await openTool(page, 'Delivery report');
      await press(page, 'See the report');
      await expect(page.getByText('You can add the cameras of the site here.')).toBeVisible();
    });
    await step(page, 'finds the model in the catalogue', async () => {
      await press(page, 'Change');
      await press(page, 'Add cameras');
      await field(page, /^Model/).fill('vd-4');
      await press(page, 'VD-420');
      await expect(field(page, /^Maker/)).toHaveValue('Velwick');
      await field(page, /^How many/).fill('12');
    });
    await step(page, 'adds them', async () => {
      await press(page, 'OK');
      await expect(page.getByRole('button', { name: /^Velwick VD-420.*12 pcs/ })).toBeVisible();
    });
    await step(page, 'dates the report', async () => {
      await press(page, /^Delivered on/);
      await field(page, 'Choose a date').fill('2031-05-06');
      await press(page, 'OK');
      await expect(page.getByRole('button', { name: /^Delivered on.*2031-05-06/ })).toBeVisible();
    });
    await step(page, 'has the report show them', async () => {
      await page.getByRole('switch', { name: 'Cameras' }).click();
      await press(page, 'Save');
      await expect(page.getByText('Saved', { exact: true })).toBeVisible();
      await press(page, 'Back');
      await seesPage(page, /6 May 2031/);
      await seesPage(page, /Cameras.*Velwick VD-420/);
      await expect(page.getByText('You can add the cameras of the site here.')).toBeHidden();
    });
  });
});
