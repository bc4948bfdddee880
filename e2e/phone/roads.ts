/// <reference types="node" />
import { execFileSync } from 'node:child_process';
import { devNull } from 'node:os';
import { join } from 'node:path';
import { test } from '@playwright/test';
import { type Simulator, startSimulator } from '../../simulator/start';
import { CLOCK_SPEED } from './clock';
import { bundlePath } from './engine';
import { Phone } from './phone';

// Runs the phones' bundles with React Native's own renderer, against the simulator.

const PASSWORD = 'Network-2026';

let sim: Simulator;
test.beforeEach(async () => {
  sim = await startSimulator({ speed: CLOCK_SPEED });
});
test.afterEach(() => sim.close());

const signIn = async (phone: Phone, account: string) => {
  await phone.press('Sign in');
  await phone.fill(/^(Email address|Phone number)$/, account);
  await phone.fill('Password', PASSWORD);
  await phone.press('Sign in');
};

const openWifi = async (phone: Phone) => {
  await phone.press('All tools');
  await phone.press('Wi-Fi');
};

const installers = [
  { edition: 'intl', account: 'installer@example.com' },
  { edition: 'default', account: '19900000001' },
] as const;

for (const { edition, account } of installers) {
  test(`an installer looks after his projects, ${edition}`, async () => {
    let phone = new Phone({ simulator: sim.url, edition });
    await signIn(phone, account);

    await test.step('opens a project through the cloud', async () => {
      await phone.press(/^Maple Street Office, /);
      await phone.press('Manage through the cloud');
      await openWifi(phone);
      await phone.see('MapleStreet');
      await phone.goBack();
      await phone.goBack();
    });
    await test.step('changes a Wi-Fi on site', async () => {
      await phone.press(/^Harbor View Hotel, /);
      await phone.press('Manage on site');
      await phone.fill(/password/i, PASSWORD);
      await phone.press('OK');
      await openWifi(phone);
      await phone.press(/^HarborView-Guest/);
      await phone.fill('Name', 'Harbor Guests');
      await phone.press('Save');
      await phone.see('The Wi-Fi settings are saved');
      await phone.press('OK');
    });
    await test.step('starts the application anew, and finds the Wi-Fi in the cloud', async () => {
      phone = phone.restart();
      await phone.press(/^Harbor View Hotel, /);
      await phone.press('Manage through the cloud');
      await phone.see('Harbor Guests');
      await phone.goBack();
    });
    await test.step('signs out', async () => {
      await phone.press('Me');
      await phone.press('Settings');
      await phone.press('Sign out');
      await phone.press('Sign out');
      await phone.see('Forgot password?');
    });
  });
}

test('a home owner looks after his Wi-Fi', async () => {
  const phone = new Phone({ simulator: sim.url, edition: 'homeIntl' });
  await signIn(phone, 'owner@example.com');
  await phone.see("Liam's phone");
});

test('an iPhone starts and signs in', async () => {
  const phone = new Phone({ simulator: sim.url, edition: 'intl', platform: 'ios' });
  await signIn(phone, 'installer@example.com');
  await phone.see('Harbor View Hotel');
});

test("the phones' engine understands the bundle", () => {
  const systems: Partial<Record<NodeJS.Platform, string>> = { darwin: 'osx', linux: 'linux64', win32: 'win64' };
  const folder = join(require.resolve('hermes-compiler'), '..', 'hermesc', `${systems[process.platform]}-bin`);
  execFileSync(join(folder, 'hermesc'), ['-O0', '-w', '-emit-binary', '-out', devNull, bundlePath('android')]);
});
