import { readFile } from 'node:fs/promises';
import { expect, type Page } from '@playwright/test';
import type read from 'jsqr';
import { ssidsOf } from '../simulator/cloud/smartScene';
import type { Network } from '../simulator/world';
import { begin, field, isolatedWorld, press, project, secondPhone, step, test } from './road';

/** Reads the QR code in a picture, enlarged as in print. */
const scan = async (page: Page, picture: Buffer) => {
  await page.addScriptTag({ path: 'node_modules/jsqr/dist/jsQR.js' });
  return page.evaluate(async (base64) => {
    const bitmap = await createImageBitmap(await (await fetch(`data:image/*;base64,${base64}`)).blob());
    const [width, height] = [2 * bitmap.width, 2 * bitmap.height];
    const canvas = new OffscreenCanvas(width, height).getContext('2d') as OffscreenCanvasRenderingContext2D;
    canvas.drawImage(bitmap, 0, 0, width, height);
    const { jsQR } = globalThis as unknown as { jsQR: typeof read };
    return jsQR(canvas.getImageData(0, 0, width, height).data, width, height)?.data ?? '';
  }, picture.toString('base64'));
};

const openPosters = async (page: Page) => {
  await project(page, 'Maple Street Office').click();
  await page.getByRole('button', { name: 'Manage through the cloud' }).click();
  await page.getByRole('tab', { name: 'Wi-Fi by QR code' }).click();
};

test.describe('posters for visitors', () => {
  const sim = isolatedWorld({ forEach: true });

  test('a café owner gets a poster with the Wi-Fi’s code', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const choose = async (name: string, picture: Buffer) => {
      const chooser = page.waitForEvent('filechooser');
      await press(page, name);
      await (await chooser).setFiles({ name: 'my café.png', mimeType: 'image/png', buffer: picture });
    };
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    const logo = await page.getByRole('heading', { name: 'Projects' }).screenshot();
    await openPosters(page);

    await step(page, 'chooses the Wi-Fi', async () => {
      await press(page, 'Set it up');
      await expect(page.getByRole('radio', { name: 'MapleStreet-Visitors' })).toBeChecked();
    });
    await step(page, 'sees the code', async () => {
      await press(page, 'Make a poster');
      await expect(page.getByText('join MapleStreet-Visitors')).toBeVisible();
      await expect(page.getByRole('button', { name: 'Save picture' })).toBeEnabled();
    });
    await step(page, 'adds a logo and a slogan', async () => {
      await press(page, 'Customise');
      await page.getByRole('radio', { name: 'Playful' }).click();
      await field(page, 'Slogan').fill('Stay a while');
      await choose('Add a logo', logo);
      await expect(page.getByRole('button', { name: 'Remove the logo' })).toBeVisible();
    });
    await step(page, 'puts an offer on the page for visitors', async () => {
      await press(page, 'Next');
      await choose('Choose a picture', logo);
      await expect(page.getByRole('button', { name: 'Remove the picture' })).toBeVisible();
    });
    await step(page, 'leaves the other page as it is', async () => {
      await press(page, 'Next');
      await expect(page.getByText('They can still join by hand:')).toBeVisible();
    });
    await step(page, 'sees what visitors will see', async () => {
      await press(page, 'Next');
      await expect(page.getByText('Your poster')).toBeVisible();
    });
    let poster = Buffer.alloc(0);
    await step(page, 'takes the poster to the printer', async () => {
      await press(page, 'Get the poster');
      const download = page.waitForEvent('download');
      await press(page, 'Save to the album');
      poster = await readFile(await (await download).path());
    });

    const guest = await secondPhone(browser);
    await step(guest, 'a visitor scans it and is online', async () => {
      await guest.goto(await scan(page, poster));
      await expect(guest.getByRole('heading', { name: 'You are connected' })).toBeVisible();
      await expect(guest.getByText('MapleStreet-Visitors')).toBeVisible();
      const width = () => guest.getByRole('img').evaluate((image: HTMLImageElement) => image.naturalWidth);
      await expect.poll(width).toBeGreaterThan(0);
    });
    await step(page, 'finds the poster with the project', async () => {
      await press(page, 'Done');
      await expect(page.getByRole('heading', { name: 'MapleStreet-Visitors' })).toBeVisible();
    });
    await step(page, 'changes the slogan', async () => {
      await press(page, 'Customise');
      await expect(field(page, 'Slogan')).toHaveValue('Stay a while');
      await field(page, 'Slogan').fill('Welcome');
      await press(page, 'Next');
      await expect(page.getByRole('button', { name: 'Remove the picture' })).toBeVisible();
      await page.goBack();
      await page.goBack();
      await expect(page.getByText('Welcome').last()).toBeVisible();
    });
    await step(page, 'deletes it, and the programme is free again', async () => {
      await press(page, 'Delete');
      await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
      await expect(page.getByRole('button', { name: 'Set it up', exact: true })).toBeVisible();
      await expect.poll(() => sim.world.documents.materials).toEqual([]);
    });
  });

  test('a poster that would not work is not printed', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    const save = page.getByRole('button', { name: 'Save picture' });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    const data = await page.getByRole('heading', { name: 'Projects' }).screenshot();
    const { world } = sim;
    const office = world.networks.find(({ name }) => name === 'Maple Street Office') as Network;
    const ssids = ssidsOf(world, office);
    office.documents.posters = ssids.map(({ wlanId }) => ({ wlanId: Number(wlanId), confTemplate: 'simple' }));
    const materialTag = `${office.groupId}_${ssids[1]?.wlanId}`;
    world.documents.materials = [{ id: 1, materialTag, materialType: 'qrCode', materialNote: 'simple', data }];

    await step(page, 'the password of the first Wi-Fi can’t be read', async () => {
      delete ssids[0]?.password;
      await page.route('**/market/material/**', (route) => route.abort());
      await openPosters(page);
      await expect(page.getByText('Has no password that everybody may use')).toBeVisible();
      await expect(save.first()).toBeDisabled();
    });
    await step(page, 'the logo on the other poster does not come', async () => {
      await save.last().click();
      await expect(page.getByRole('button', { name: 'Load the logo again' }).last()).toBeVisible();
      await expect(save.last()).toBeDisabled();
    });
    await step(page, 'then it does', async () => {
      await page.unroute('**/market/material/**');
      const download = page.waitForEvent('download');
      await page.getByRole('button', { name: 'Load the logo again' }).last().click();
      await download;
    });
  });
});
