/*
 * Opens switches through the cloud and on site, and checks what a port shows and how its settings
 * are saved. The first tests are made from `visits`, one for each way in, and leave out the steps
 * that only the cloud run takes. The others work on an isolated world: one cuts the phone's Wi-Fi
 * at awkward moments and compares the form with the simulated ports, the other holds back requests
 * to act in between. In each test the steps continue from the page that the previous one left.
 */
import { expect, type Request } from '@playwright/test';
import { switchSettingsOf } from '../simulator/site/switches';
import {
  acknowledge,
  answer,
  begin,
  field,
  isolatedWorld,
  openOnSite,
  phone,
  press,
  project,
  step,
  test,
} from './road';

const HOTEL = 'Harbor View Hotel';
const PASSWORD = 'Network-2026';

/**
 * `as const` keeps `edition` and `road` as literal types instead of plain strings. Edition and
 * road also go into the title, which must differ from test to test.
 */
const visits = [
  { edition: 'intl', installer: 'installer@example.com', road: 'cloud', name: 'Core switch', ports: 28 },
  { edition: 'default', installer: '19900000001', road: 'site', name: 'Floor 2 switch', ports: 26 },
] as const;

for (const { edition, installer, road, name, ports } of visits) {
  test(`${edition}, ${road}: a switch shows its ports and what they do`, async ({ page }) => {
    await begin(page, edition, installer, PASSWORD);
    await step(page, 'opens the switch from the list', async () => {
      await project(page, HOTEL).click();
      if (road === 'cloud') {
        await page.getByRole('button', { name: 'Manage through the cloud' }).click();
      } else {
        await page.getByRole('button', { name: 'Manage on site' }).click();
        await field(page, /password/i).fill(PASSWORD);
        await page.getByRole('button', { name: 'OK', exact: true }).click();
      }
      // A name given as a string matches part of the label, so the text after the comma may vary.
      await page.getByRole('button', { name: 'Switches, ' }).click();
      await page.getByRole('button', { name }).click();
      await expect(page.getByText(`${ports} ports`)).toBeVisible();
    });
    await step(page, 'chooses a port on the panel', async () => {
      await page.getByRole('checkbox', { name: /^3, Linked/ }).click();
      await expect(page.getByText('Port 3', { exact: true })).toBeVisible();
    });
    if (road === 'cloud') {
      await step(page, 'sees its VLAN, and where to change it', async () => {
        await page.getByRole('button', { name: 'VLAN Access · 1' }).click();
        await expect(page.getByRole('button', { name: 'VLAN VLAN 1' })).toBeVisible();
        await page.getByRole('button', { name: 'Back' }).last().click();
      });
    }
    await step(page, 'looks at its details', async () => {
      await page.getByRole('button', { name: 'Details and settings' }).click();
      await expect(page.getByText('Packets sent')).toBeVisible();
      await expect(page.getByText('1000 Mbps', { exact: true })).toBeVisible();
    });
    if (road === 'cloud') {
      await step(page, 'describes the port', async () => {
        await page.getByRole('button', { name: 'Port description' }).click();
        await page.getByRole('textbox').last().fill('Reception');
        await page.getByRole('button', { name: 'OK', exact: true }).click();
        await expect(page.getByRole('heading', { name: 'Reception' })).toBeVisible();
      });
    }
    await step(page, 'comes back to the panel', async () => {
      await page.getByRole('button', { name: 'Back' }).last().click();
      // Only the cloud run has described the port, so only there does the button begin with the
      // description.
      if (road === 'cloud') await expect(page.getByRole('button', { name: /^Reception/ })).toBeVisible();
      // The choice of port 3 has to survive the visit to its details.
      await expect(page.getByRole('checkbox', { name: /^3, Linked/ })).toBeChecked();
    });
    await step(page, 'sees all ports in a list', async () => {
      await page.getByRole('button', { name: 'Show all ports' }).click();
      // The last port has the same number as the count, such as `Port 28` of 28, so finding it
      // shows that the list reaches the end.
      await expect(page.getByText(`Port ${ports}`, { exact: true })).toBeVisible();
    });
  });
}

test.describe('the settings of a port', () => {
  const sim = isolatedWorld();

  test('are kept if the phone loses the Wi-Fi, and can’t cut off the switch itself', async ({ browser }) => {
    const device = sim.world.devices.find(({ hostName }) => hostName === 'Floor 2 switch');
    // Set before the page opens, so that the page finds this mode from its first reading on.
    if (device) switchSettingsOf(device).vlanMode = 'MANAGE';
    const page = await browser.newPage({ baseURL: sim.url });
    const join = () => phone(page, 'wifi/join', { ssid: 'HarborView-Staff', password: 'Staff-2026' });
    // Goes two pages deep from the panel, so it takes two presses of `Back` to return.
    const openSettings = async (port: RegExp) => {
      await page.getByRole('checkbox', { name: port }).click();
      await press(page, /^Details and settings/);
      await press(page, /^Port settings/);
    };
    // A locator looks for its element at each use, so this one serves for every port whose
    // settings are opened.
    const isOn = page.getByRole('switch', { name: 'Port', exact: true }).last();
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await join();
    await openOnSite(page, HOTEL);
    await press(page, /^Switches, /);
    await press(page, /^Floor 2 switch/);
    await step(page, 'can’t switch off the port to the router', async () => {
      await openSettings(/^1, .*Uplink/);
      await isOn.click();
      await press(page, 'Save');
      await acknowledge(page, /can.t be switched off/);
      // The refused change is still in the form. This second click switches the port on again, so
      // that nothing is left to save when the page is left.
      await isOn.click();
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'loses the Wi-Fi before saving', async () => {
      await openSettings(/^18, /);
      await isOn.click();
      await press(page, /VLAN 1$/);
      // The Wi-Fi goes while the VLAN page is open, so going back fails to read the settings
      // again. The switch in the form must still be off afterwards, even after a failed attempt to
      // save.
      await phone(page, 'wifi/leave');
      await press(page, 'Back');
      await expect(page.getByText(/could not be read again/).last()).toBeVisible();
      await press(page, 'Save');
      await answer(page, 'Got it');
      await expect(isOn).not.toBeChecked();
    });
    // Counts the disabled ports in the simulated switch itself, whatever the page shows. Without a
    // device the value is undefined and never equals the count.
    const expectOff = (count: number) =>
      expect.poll(() => device?.ports.filter(({ enabled }) => !enabled).length).toBe(count);
    await step(page, 'saves the same once the phone is back', async () => {
      await join();
      await press(page, 'Save');
      // Exactly one port is off: port 18. Port 1 was refused earlier and must not count.
      await expectOff(1);
      await expect(isOn).toBeHidden();
    });
    await step(page, 'loses the Wi-Fi before the switch answers, and takes the change back', async () => {
      await press(page, /^Port settings/);
      await isOn.click();
      await page.route(/port_conf/, async (route) => {
        // Lets the request reach the switch, and only then drops the Wi-Fi and the answer. The
        // change is done, but the page can't know it.
        await route.fetch();
        await phone(page, 'wifi/leave');
        await route.abort();
      });
      await press(page, 'Save');
      await answer(page, 'Got it');
      await acknowledge(page, /can't be seen yet whether it was done/);
      // The port is on again in the switch, although the page has only seen a failure.
      await expectOff(0);
      await press(page, 'Back');
      await expect(page.getByRole('alertdialog')).toContainText('No answer came');
      await answer(page, 'Cancel');
      // With the handler still in place, the next save would lose its answer too.
      await page.unroute(/port_conf/);
      await join();
      // The form goes back to off, which is what the page read before the lost answer, while the
      // switch is really on. The save must be sent all the same: if it were taken for no change,
      // the count would stay at 0 instead of 1.
      await isOn.click();
      await press(page, 'Save');
      await expectOff(1);
    });
  });

  test('change at the port that the question names, also if the user has chosen the next one', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url });
    /** Holds back requests that contain `text` until `letGo` is called. `sent`: resolves with the first of them. */
    const hold = async (text: string) => {
      // Requests without a body have null as their data and are not held.
      const isHeld = (request: Request) => !!request.postData()?.includes(text);
      let letGo = () => {};
      // The promise runs its function at once, so `letGo` is already the real one when it is
      // returned below.
      const release = new Promise<void>((resolve) => {
        letGo = resolve;
      });
      await page.route(/./, async (route) => {
        if (isHeld(route.request())) await release;
        // `fallback` passes the request on to handlers registered earlier. Two holds are active at
        // once, and with `continue` the later one would bypass the earlier.
        await route.fallback();
      });
      // The wait starts here, before the click that causes the request, so the request can't be
      // missed. It is wrapped in an object because `await hold(...)` would otherwise wait for the
      // request itself.
      return { sent: page.waitForRequest(isHeld), letGo };
    };
    const choose = (port: number) => page.getByRole('checkbox', { name: new RegExp(`^${port},`) }).click();
    const power = page.getByRole('switch', { name: 'PoE' });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await project(page, HOTEL).click();
    await press(page, /^Manage through the cloud/);
    await press(page, /^Switches, /);
    await press(page, /^Floor 1 switch/);
    const question = await hold('recommendUpgrade');
    const change = await hold('"method":"PUT"');
    await choose(2);
    await power.click();
    await question.sent;
    // Port 3 is chosen while the request made for port 2 is still held. The question that follows
    // must still name port 2.
    await choose(3);
    question.letGo();
    await expect(page.getByRole('alertdialog')).toContainText('Port 2');
    await answer(page, 'OK');
    await change.sent;
    // The change of port 2 is still under way, but the control now belongs to port 3 and must not
    // look busy.
    await expect(power).not.toHaveAttribute('aria-busy', 'true');
    change.letGo();
  });
});
