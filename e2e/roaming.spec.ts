/*
 * Drives roaming in a browser against a simulated world, once from the walker's side and once from
 * the installer's. The first test moves a simulated phone from one access point to the next and
 * reads the result. The second builds two groups, sends them through the cloud, and then holds,
 * refuses or delays the sending to see what the page keeps. Both enter through `open`, and the
 * steps within a test depend on each other, because each starts on the page where the last one
 * ended.
 */
import { expect, type Page, type Request } from '@playwright/test';
import { acknowledge, answer, begin, field, isolatedWorld, openTool, phone, press, project, step, test } from './road';

const PASSWORD = 'Network-2026';

test.describe('roaming', () => {
  const sim = isolatedWorld();

  const open = async (page: Page, site: string) => {
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await project(page, site).click();
    await press(page, /^Manage through the cloud/);
  };

  test('is tested on a walk through the building', async ({ browser }) => {
    // Triples the time limit of this test, because the fixed wait and the longest expectation
    // below can take 38 seconds on their own.
    test.slow();
    const page = await browser.newPage({ baseURL: sim.url });
    // Keeps office devices that have at least one radio. Their order in the world decides which is
    // index 0, where the walk begins, and which is index 1, where it goes next.
    const points = sim.world.devices.filter(({ lanId, radios }) => lanId === 'office' && radios.length);
    const standBeside = (index: number) => phone(page, 'walk', { past: [points[index]?.serialNumber] });
    await open(page, 'Maple Street Office');
    await step(page, 'goes to the site', async () => {
      await phone(page, 'wifi/join', { ssid: 'MapleStreet', password: 'Maple-2026' });
      await standBeside(0);
      await openTool(page, 'Roaming test');
      await answer(page, 'Switch over');
      // This prompt takes the account password used at sign-in, not the Wi-Fi password given to
      // the phone above.
      await field(page, /password/i).fill(PASSWORD);
      await press(page, 'OK');
    });
    await step(page, 'begins at the first access point', async () => {
      await press(page, 'Start walking');
      await expect(page.getByText(/^At .+ dBm$/)).toBeVisible();
    });
    await step(page, 'walks to the next one', async () => {
      // The phone stays beside the first access point for eight seconds of real time before it is
      // moved, so the walk has a stretch there before the change.
      await page.waitForTimeout(8000);
      await standBeside(1);
      await expect(page.getByText('1 change of access point so far')).toBeVisible({ timeout: 30000 });
      await page.getByRole('checkbox', { name: 'Changed in time' }).click();
    });
    await step(page, 'is asked before the walk is lost, also when a message leads elsewhere', async () => {
      await press(page, 'Back');
      await answer(page, 'Cancel');
      const extras = { openMode: 'local', pageName: 'Project' };
      // An opened notification would lead to another page, so it has to raise the same question as
      // Back. Cancelling both times keeps the walk running, which the next step needs to find
      // Stop.
      await phone(page, 'happen', { name: 'notification', data: { type: 'opened', extras } });
      await answer(page, 'Cancel');
    });
    await step(page, 'reads how it went', async () => {
      await press(page, 'Stop');
      await page.getByRole('radio', { name: 'Office' }).click();
      await press(page, 'See the result');
      await expect(page.getByRole('heading', { name: 'Result of the walk' })).toBeVisible();
      await expect(page.getByText('Without a break')).toBeVisible();
    });
  });

  test('is set up from afar', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await open(page, 'Harbor View Hotel');
    await step(page, 'names the kind of place', async () => {
      await openTool(page, 'Roaming');
      await press(page, 'Set up');
      await page.getByRole('radio', { name: 'Hotel' }).click();
      await press(page, 'Next');
    });
    await step(page, 'groups the access points', async () => {
      await press(page, /^Open areas/);
      await page.getByRole('checkbox', { name: 'Floor 1 lobby' }).click();
      await press(page, 'OK');
    });
    await step(page, 'is asked before his groups are lost', async () => {
      await press(page, 'Back');
      await answer(page, 'Cancel');
      // Next works here only if Cancel left the user on the page with the groups.
      await press(page, 'Next');
    });
    await step(page, 'lets them reach less far', async () => {
      // The locator must match exactly one element, so this also requires that only one group has
      // a slider so far. The single key press is why Open areas later shows coverage 9 while the
      // untouched Rooms shows 10.
      await page.getByRole('slider').press('ArrowLeft');
    });
    await step(page, 'fills the group that was left empty', async () => {
      await press(page, 'Choose access points');
      await press(page, /^Rooms/);
      await page.getByRole('checkbox', { name: 'Floor 1 room 101' }).click();
      await press(page, 'OK');
      await press(page, 'Save');
      await expect(page.getByRole('slider')).toHaveCount(2);
    });
    const sending = page.getByRole('progressbar', { name: 'Sending the settings' });
    await step(page, 'goes back while they are sent, and still has them when they are refused', async () => {
      // The promise runs its function at once, so the placeholder is already replaced by the real
      // resolver before anything can call `refuse`.
      let refuse = () => {};
      const hasLeft = new Promise<void>((resolve) => {
        refuse = resolve;
      });
      await page.route(/proxy/, async (route) => {
        // The method and path are looked for in the body, since the address only has to contain
        // "proxy". A request without a body becomes the text "null", does not match and passes
        // through.
        if (!/"POST".*\/optimize/.test(`${route.request().postData()}`)) return route.fallback();
        // The answer is held until the user has pressed Back, so the refusal reaches a page that
        // no longer shows the progress.
        await hasLeft;
        return route.fulfill({ json: { code: 1, msg: 'Busy' } });
      });
      await press(page, 'Save');
      await expect(sending).toBeVisible();
      await press(page, 'Back');
      refuse();
      await acknowledge(page, 'Busy');
      await expect(page.getByRole('slider')).toHaveCount(2);
      // Without this the next Save would be answered with Busy too, and at once, because the
      // promise is already resolved.
      await page.unroute(/proxy/);
    });
    const arrived = page.getByText('All access points have the new settings');
    await step(page, 'sends them', async () => {
      await press(page, 'Save');
      await expect(arrived).toBeVisible();
    });
    await step(page, 'finds it set', async () => {
      await press(page, 'Got it');
      await expect(page.getByText('Open areas: 1 AP, coverage 9')).toBeVisible();
      await expect(page.getByText('Rooms: 1 AP, coverage 10')).toBeVisible();
      await expect(page.getByRole('switch')).toBeChecked();
    });
    await step(page, 'opens it while the access points still take it, and sees when they have', async () => {
      const { roaming } = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001')?.documents ?? {};
      const { sentAt } = roaming;
      // With an infinite time the sending cannot count as finished, however long the page takes to
      // open. The real value is kept first and put back later, which must make the notice
      // disappear without a reload.
      roaming.sentAt = Number.POSITIVE_INFINITY;
      await press(page, 'Back');
      await openTool(page, 'Roaming');
      const notice = page.getByText('Sending the settings');
      await expect(notice).toBeVisible();
      roaming.sentAt = sentAt;
      await expect(notice).toBeHidden();
    });
    await step(page, 'changes it, and while that is sent changes it back', async () => {
      await press(page, /^Hotel/);
      const reach = page.getByRole('slider').first();
      await reach.press('ArrowLeft');
      let accept = () => {};
      const hasLeft = new Promise<void>((resolve) => {
        accept = resolve;
      });
      const isSending = (request: Request) => /"POST".*\/optimize/.test(`${request.postData()}`);
      await page.route(/proxy/, async (route) => {
        // Unlike the earlier handler, this one only delays the request and then lets it through,
        // so the first change really takes effect.
        if (isSending(route.request())) await hasLeft;
        return route.fallback();
      });
      // Waiting starts before Save so that the response cannot be missed. It is awaited only after
      // `accept`, since it cannot arrive while the request is held.
      const answered = page.waitForResponse((response) => isSending(response.request()));
      await press(page, 'Save');
      await expect(sending).toBeVisible();
      await press(page, 'Back');
      accept();
      await answered;
      // Coverage went from 9 to 8 in the request that was just answered, and this brings it back
      // to 9. Waiting for that answer first keeps the two changes in order.
      await reach.press('ArrowRight');
      await press(page, 'Save');
      await expect(arrived).toBeVisible();
      await expect(page.getByRole('alertdialog')).toHaveCount(0);
      await press(page, 'Got it');
      await expect(page.getByText('Open areas: 1 AP, coverage 9')).toBeVisible();
    });
  });
});
