/*
 * Takes an installer through the switch tools of one network and checks the results on the screen,
 * and for snooping, VLANs and groups also in the simulated world. The steps run on one page and
 * build on each other: each leaves the page where the next one starts, and the ports that get a
 * VLAN are later freed and joined. The screen counts ports from 1, the simulated settings from 0,
 * so port 11 is place 10.
 */
import { expect, type Page } from '@playwright/test';
import { switchSettingsOf } from '../simulator/site/switches';
import type { Device } from '../simulator/world';
import { begin, field, isolatedWorld, openTool, press, project, step, test } from './road';

const PASSWORD = 'Network-2026';

/**
 * The comma ends the number: `^1,` finds port 1 but not port 11. `last` settles on one element
 * where several match, since a click on several fails.
 */
const portOf = (page: Page, port: number) => page.getByRole('checkbox', { name: new RegExp(`^${port},`) }).last();

/** Presses ports. The others must stay where they are: the next press is aimed at them. */
const choose = async (page: Page, ...ports: number[]) => {
  for (const port of ports) {
    const places = () => Promise.all(ports.map((otherPort) => portOf(page, otherPort).boundingBox()));
    // Measured anew before each click, and compared exactly right after it, so a selection that
    // shifts the panel fails here and not as a press on the wrong port.
    const before = await places();
    await portOf(page, port).click();
    expect(await places()).toEqual(before);
  }
};

test.describe('the tools of switches', () => {
  const sim = isolatedWorld();

  test('ports get VLANs and are joined, and the network is guarded', async ({ browser }) => {
    test.slow();
    const core = sim.world.devices.find(({ hostName }) => hostName === 'Core switch') as Device;
    const page = await browser.newPage({ baseURL: sim.url });
    await begin(page, 'intl', 'installer@example.com', PASSWORD);
    await project(page, 'Harbor View Hotel').click();
    await page.getByRole('button', { name: 'Manage through the cloud' }).click();
    await step(page, 'has DHCP watched, and the gateway stays trusted', async () => {
      await openTool(page, 'DHCP snooping');
      await page.getByRole('switch', { name: 'Core switch' }).click();
      await expect(page.getByRole('checkbox', { name: /^1,.*Uplink/ })).toBeChecked();
      // The setting may arrive after the screen has changed, so it is polled. Port 1 on the screen
      // is 0 here.
      await expect.poll(() => switchSettingsOf(core).snooping).toMatchObject({ enable: true, ports: [0] });
      await expect(page.getByRole('switch', { name: 'Floor 1 switch' })).toBeEnabled();
      await page.getByRole('switch', { name: 'Core switch' }).click();
      await expect(page.getByRole('heading', { name: 'Trusted ports' })).toBeHidden();
      await expect(page.getByRole('switch', { name: 'Floor 1 switch' })).toBeEnabled();
      await press(page, 'Back');
    });
    await step(page, 'prevents loops everywhere', async () => {
      await openTool(page, 'Loop prevention');
      await press(page, 'Turn on everywhere');
      await expect(page.getByRole('switch', { name: /switch$/, checked: true })).toHaveCount(4);
      await press(page, 'Back');
    });
    await step(page, 'puts two ports into a new VLAN', async () => {
      await page.getByRole('button', { name: 'Switches, ' }).click();
      await page.getByRole('button', { name: 'Core switch' }).click();
      await press(page, 'VLANs');
      await choose(page, 11);
      await press(page, 'Choose all of VLAN 1');
      await press(page, 'Deselect ports of VLAN 1');
      // Port 11 was deselected with the rest of VLAN 1, so it is pressed again. Were it still
      // chosen, this press would drop it and the check for VLAN 20 would fail.
      await choose(page, 11, 13);
      await field(page, 'VLAN').fill('20');
      await press(page, 'Save');
      await expect(page.getByText('The ports have their VLANs')).toBeVisible();
      expect([10, 12].map((place) => core.ports[place]?.vlan)).toEqual([20, 20]);
    });
    await step(page, 'deletes the VLAN again', async () => {
      await press(page, 'VLANs');
      await press(page, 'VLANs');
      await press(page, 'Delete');
      // The first press only asks, naming the ports concerned; the second one confirms.
      await expect(page.getByRole('alertdialog')).toContainText('11, 13');
      await press(page, 'Delete');
      await expect(page.getByText('The VLAN is deleted')).toBeVisible();
      await expect(page.getByRole('heading', { name: 'VLAN 20' })).toBeHidden();
      // Two steps back, for the two presses of `VLANs`, lead to the page with `Aggregate ports`.
      await press(page, 'Back');
      await press(page, 'Back');
    });
    await step(page, 'joins the ports', async () => {
      await press(page, 'Aggregate ports');
      await choose(page, 11, 13);
      await field(page, /^Number/).fill('2');
      await press(page, 'Save');
      await expect(page.getByText('The ports are joined')).toBeVisible();
      // The number typed is the key of the group. `toEqual` also rules out a second group.
      expect(switchSettingsOf(core).groups).toEqual({ 2: [10, 12] });
    });
  });
});
