import { expect, type Route } from '@playwright/test';
import { type Simulator, startSimulator } from '../simulator/start';
import { answer, begin, field, openTool, press, project, step, test } from './road';

test.describe("networks that were made on the cloud's own pages", () => {
  let sim: Simulator;
  test.beforeAll(async () => {
    sim = await startSimulator({ site: 'kuma', speed: 5, devServer: process.env.BASE_URL });
    for (const { documents, lnid } of sim.world.networks) {
      documents.isNameless = ['lakesidecamp01', 'sciencemuseum1'].includes(lnid);
    }
  });
  test.afterAll(() => sim.close());

  const wifisOf = (id: string) => sim.world.lans.find((lan) => lan.id === id)?.documents.wireless.ssidList;

  test('Wi-Fis are changed in the template, or in the access controller', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'opens the Wi-Fis of the museum', async () => {
      await project(page, 'Science Museum').click();
      await openTool(page, 'Wi-Fi');
      await expect(page.getByRole('button', { name: /^Science Museum/ })).toBeVisible();
    });
    const guests = page.getByRole('button', { name: /^Museum guests/ });
    await step(page, 'adds one for guests', async () => {
      await press(page, 'Add a Wi-Fi');
      await field(page, 'Name').fill('Museum guests');
      await field(page, 'Password').fill('Planets-2026');
      await press(page, 'Save');
      await expect(guests).toBeVisible();
    });
    await step(page, 'hides one that a colleague has replaced meanwhile', async () => {
      await guests.click();
      await page.getByRole('switch', { name: /^Hide/ }).click();
      Object.assign(wifisOf('museum').at(-1), { id: 77, ssidName: 'Night watch' });
      await press(page, 'Save');
      await expect(page.getByRole('alertdialog')).toContainText('deleted meanwhile');
      expect(wifisOf('museum').at(-1)).toMatchObject({ ssidName: 'Night watch', ishidden: 'false' });
    });
    await step(page, 'sees what is there now', async () => {
      await press(page, 'OK');
      await press(page, 'Back');
      await answer(page, 'Leave');
      await expect(page.getByRole('button', { name: /^Night watch/ })).toBeVisible();
    });
    await step(page, 'goes on with the next one while the first is still being saved', async () => {
      let deliver = () => {};
      const sent = new Promise<void>((resolve) => {
        deliver = resolve;
      });
      const slow = async (route: Route) => {
        if (route.request().postData()?.includes('Planets-2027')) await sent;
        await route.continue();
      };
      await page.route(/proxy/, slow);
      await page.getByRole('button', { name: /^Science Museum/ }).click();
      await field(page, 'Password').fill('Planets-2027');
      await press(page, 'Save');
      await press(page, 'Back');
      await page.getByRole('button', { name: /^Night watch/ }).click();
      await field(page, 'Password').fill('Watch-2027');
      deliver();
      await expect.poll(() => JSON.stringify(wifisOf('museum'))).toContain('Planets-2027');
      await press(page, 'Save');
      await expect(page.getByRole('button', { name: 'Add a Wi-Fi' })).toBeVisible();
      expect(wifisOf('museum').at(-1)).toMatchObject({ password: 'Watch-2027' });
      await page.unroute(/proxy/, slow);
    });
    await step(page, 'finds those of the campus in its controller', async () => {
      await press(page, 'Back');
      await press(page, 'Back');
      await project(page, 'Lakeside Campus').click();
      await openTool(page, 'Wi-Fi');
      await expect(page.getByRole('button', { name: /^Lakeside Campus/ })).toBeVisible();
    });
  });
});
