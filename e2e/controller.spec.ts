/*
 * Opens the page of an access controller through cloud management and checks its ports, access
 * points, clients and web access. `openController` brings both tests to the same starting point
 * and returns the signed-in page. The first test then walks through the screens; the second fills
 * the world with clients beforehand and makes one request fail, to see how a long list is read and
 * resumed.
 */
import { type Browser, expect, type Page } from '@playwright/test';
import { begin, isolatedWorld, press, project, step, test } from './road';

const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

test.describe('a campus with an access controller', () => {
  // The second test replaces the world's clients, so a world kept between tests would pass its 650
  // entries on to whatever ran next.
  const sim = isolatedWorld({ site: 'kuma', forEach: true });

  const openController = async (browser: Browser) => {
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'opens the controller', async () => {
      await project(page, 'Lakeside Campus').click();
      await press(page, /^Manage through the cloud/);
      await press(page, /^AC-K10, /);
      await press(page, /^Controller/);
      // Waiting for the state here means that callers begin on a controller page that has loaded.
      await expect(page.getByText('ONLINE', { exact: true })).toBeVisible();
    });
    return page;
  };

  test('an installer sees what is connected to it, and opens its web page', async ({ browser }) => {
    const page = await openController(browser);
    await step(page, 'looks at its ports', async () => {
      await press(page, 'Ports All ports');
      // Waits until exactly five ports show this VLAN; a sixth would fail the test as much as a
      // missing one.
      await expect(page.getByText('VLAN: 1')).toHaveCount(5);
    });
    await step(page, 'finds the clients of an access point', async () => {
      await press(page, 'Back');
      await openTab(page, 'Access points');
      await press(page, /^Lecture hall 2/);
      await expect(page.getByRole('heading', { name: 'Lecture hall 2' })).toBeVisible();
      await expect(page.getByRole('heading', { name: /^Clients \(\d+\)/ })).toBeVisible();
    });
    await step(page, 'looks at one of them', async () => {
      await page.getByRole('button', { name: /^3A:6/ }).first().click();
      await expect(page.getByRole('heading', { name: 'Lakeside Campus' }).last()).toBeVisible();
      await expect(page.getByText('Traffic', { exact: true })).toBeVisible();
    });
    const question = page.getByRole('alertdialog', { name: "The device's own pages are open" });
    await step(page, 'asks for its own pages', async () => {
      await press(page, 'Back');
      await press(page, 'Back');
      await press(page, 'Web access');
      await expect(question).toBeVisible({ timeout: 20000 });
    });
    await step(page, 'opens them in the browser', async () => {
      // Listening has to start before the click, or a window that opens quickly could be missed.
      // The promise is awaited after it.
      const opened = page.waitForEvent('popup');
      await question.getByRole('button', { name: 'Open' }).click();
      await expect((await opened).getByRole('heading', { name: 'AC-K10' })).toBeVisible();
    });
  });

  test('hundreds of clients come page by page, also after a failure', async ({ browser }) => {
    const client = sim.world.clients.find(({ ssid }) => ssid === 'Lakeside Campus');
    const point = sim.world.devices.find(({ hostName }) => hostName === 'Lecture hall 1');
    if (!client || !point) throw new Error('nobody is there');
    // Has to happen before the page reads the list. The index is split into two bytes to keep
    // addresses distinct: the last one, 649, gives 649 >> 8 = 2 and 649 & 255 = 137, so its IP
    // ends in 2.137 and its MAC in 02:89. The fields after the spread override the copied client,
    // and `parentSn` hangs them all on one access point.
    sim.world.clients = Array.from({ length: 650 }, (_, i) => ({
      ...client,
      online: true,
      mac: `3A:60:0C:01:${[i >> 8, i & 255].map((byte) => byte.toString(16).padStart(2, '0')).join(':')}`,
      ip: `10.0.${i >> 8}.${i & 255}`,
      parentSn: point.serialNumber,
    }));
    const page = await openController(browser);
    let isBroken = true;
    await page.route('**/*', async (route) => {
      // A request without a body has null as its post data; the empty string lets the pattern
      // fail, and the request goes on. The flag is read anew for each request, so lowering it ends
      // the failure without removing the route.
      const isSecond = /ac\/sta\/list.*page_index=2/.test(route.request().postData() ?? '');
      await (isSecond && isBroken ? route.abort() : route.continue());
    });
    const toEnd = async (last: string) => {
      // The wheel scrolls what lies under the pointer, so the mouse has to be over the list first.
      await page.mouse.move(200, 500);
      // One turn of the wheel may merely bring in the next part of the list. Scrolling and looking
      // are repeated together, with half a second per look, until the text appears.
      await expect(async () => {
        await page.mouse.wheel(0, 20000);
        await expect(page.getByText(last).first()).toBeVisible({ timeout: 500 });
      }).toPass();
    };
    await step(page, 'reads the first ones', async () => {
      await openTab(page, 'Clients');
      await toEnd('The rest could not be read.');
    });
    await step(page, 'reads the others', async () => {
      // Lowered before the press, since the new attempt would otherwise be aborted like the first.
      isBroken = false;
      await press(page, 'Try again');
      // The address of index 649, the last of the 650, so seeing it means that the list was read
      // to its end.
      await toEnd('10.0.2.137');
    });
  });
});
