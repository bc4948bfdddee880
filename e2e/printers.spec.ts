import { expect } from '@playwright/test';
import { begin, field, isolatedWorld, openTool, press, project, secondPhone, step, test } from './road';

test.describe('the printers of a network', () => {
  const sim = isolatedWorld({ speed: 5 });

  test('a printer is used through its share link', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
    const printer = sim.world.clients.find(({ kind, lanId }) => kind === 'printer' && lanId === 'office');
    await begin(page, 'default', '19900000001', 'Network-2026');
    await project(page, 'Maple Street Office').click();
    await press(page, /^Manage through the cloud/);
    await openTool(page, 'Cloud printing');

    await step(page, 'finds no printer yet', async () => {
      await expect(page.getByRole('button', { name: 'Add the first printer' })).toBeVisible();
      await press(page, 'Back');
    });
    await step(page, 'begins on the page of the project', async () => {
      await page.getByRole('tab', { name: 'Cloud printing' }).click();
      await press(page, 'Set it up');
    });
    await step(page, 'is told what is missing', async () => {
      await press(page, 'Add');
      await expect(page.getByText('Choose how it is connected')).toBeVisible();
    });
    await step(page, 'says which printer it is', async () => {
      await page.getByRole('combobox', { name: /^Maker/ }).click();
      await page.getByRole('radio', { name: 'Velwick' }).click();
      await press(page, 'OK');
      await page.getByRole('combobox', { name: /^Model/ }).click();
      await page.getByRole('searchbox').last().fill('jetdesk 310');
      await page.getByRole('radio', { name: 'JetDesk 310' }).click();
      await press(page, 'OK');
      await page.getByRole('combobox', { name: /^Connection/ }).click();
      await page.getByRole('radio', { name: /^Network cable/ }).click();
      await press(page, 'OK');
      await field(page, /IP address/).fill(`${printer?.ip}`);
      await field(page, /^Place/).fill('Reception');
      await field(page, /^Name/).fill('Front desk');
    });
    await step(page, 'adds it', async () => {
      await press(page, 'Add');
      await expect(page.getByRole('heading', { name: 'The printer is added' })).toBeVisible();
      expect(office?.documents.printers).toMatchObject([{ label: 'Front desk', clientIp: printer?.ip }]);
    });
    await step(page, 'prints a test page', async () => {
      await press(page, 'Print a test page');
      await expect(page.getByRole('heading', { name: 'Has the page come out?' })).toBeVisible();
    });
    await step(page, 'sees it come out', async () => {
      await press(page, 'Yes');
      await expect(page.getByRole('heading', { name: 'The printer works' })).toBeVisible();
    });
    let link = '';
    await step(page, 'shares the link', async () => {
      // The offer stays while the page reads the new printer.
      await expect(page.getByText('Front desk')).toBeVisible();
      await page.getByRole('dialog').getByRole('button', { name: 'Share the printers' }).click();
      await page.getByRole('radio', { name: /^Link/ }).click();
      await press(page, 'OK');
      const shown = page.getByText(/\/pages\/print\//);
      link = /http\S+/.exec(await shown.innerText())?.[0] ?? '';
      await page.getByRole('button', { name: 'Send' }).click();
    });

    const guest = await secondPhone(browser);
    await step(guest, 'a guest prints by the link', async () => {
      await guest.goto(link);
      await guest.getByRole('radio', { name: 'Front desk Reception' }).check();
      const file = { name: 'boarding pass.pdf', mimeType: 'application/pdf', buffer: Buffer.from('pass') };
      await guest.getByLabel('Your file').setInputFiles(file);
      await guest.getByRole('button', { name: 'Print' }).click();
      await expect(guest.getByRole('status')).toHaveText('Printed');
      expect(office?.documents.printJobs).toMatchObject([{ title: 'Test page' }, { title: 'boarding pass.pdf' }]);
    });
  });
});
