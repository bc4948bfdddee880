import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Browser, expect } from '@playwright/test';
import { begin, field, isolatedWorld, open, openTab, press, step, test } from './road';
import { textFaults } from './textFaults';

type Texts = { [name: string]: string | Texts };

const SITE = 'Maple Street Office';
const GATEWAY = 'VU32';
const HOUR_MS = 3600000;
const NARROWEST = { width: 320, height: 640 };

const readTexts = (language: string): Texts => {
  const folder = join(__dirname, '../app/core/text/installer', language);
  const files = readdirSync(folder).filter((file) => file.endsWith('.json'));
  return Object.fromEntries(
    files.map((file) => [file.replace(/^_|\.json$/g, ''), JSON.parse(readFileSync(join(folder, file), 'utf8'))]),
  );
};

/** Returns the text of a key. */
const sayIn = (texts: Texts) => (key: string) =>
  `${key.split('.').reduce<string | Texts | undefined>((part, name) => (part as Texts)?.[name], texts)}`;

const textsOf = (part: string | Texts): string[] =>
  typeof part === 'string' ? [part] : Object.values(part).flatMap(textsOf);

/** Returns a test for texts of the catalogue, with any values in their places and a count after them. */
const isOneOf = (texts: Texts) => {
  const patterns = textsOf(texts)
    .map((text) => text.replace(/[\u2060\u200b]/g, ''))
    .filter((text) => /\p{L}{2}/u.test(text.replace(/\{\{.*?\}\}/g, '')))
    .map((text) => text.split(/\{\{.*?\}\}/).map((part) => part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')));
  const pattern = new RegExp(`^(${patterns.map((parts) => parts.join('.*')).join('|')})( \\(\\d+\\))?$`);
  // Remove the invisible characters that keep words together.
  return (text: string) => pattern.test(text.replace(/[\u2060\u200b]/g, ''));
};

test.describe('on the narrowest phone', () => {
  const sim = isolatedWorld();

  test.beforeAll(() => {
    const { networks, devices, tunnels, clock } = sim.world;
    const office = networks.find(({ name }) => name === SITE);
    const sn = `${devices.find(({ lanId }) => lanId === 'office')?.serialNumber}`;
    const [ip, port] = ['192.168.110.20', 80];
    Object.assign(office?.documents ?? {}, { tunnelTargets: [{ id: 1, name: 'Recorder', icon: 'NVR', ip, port }] });
    tunnels.push({
      ...{ id: 1, sn, targetSn: '', remoteHost: ip, remotePort: port, remoteService: 'UNKOWN', port: 20077 },
      ...{ since: clock.now(), readyAt: 0, until: clock.now() + HOUR_MS, failCode: 0, closed: false },
    });
  });

  /** Opens the pages of a project as an installer, and checks all texts of each. */
  const checkPages = async (browser: Browser, language: string) => {
    const texts = readTexts(language);
    const isText = isOneOf(texts);
    const textOf = sayIn(texts);
    const page = await browser.newPage({ baseURL: sim.url, viewport: NARROWEST });
    const checkAt = (title: string, come: () => Promise<unknown>) =>
      step(page, title, async () => {
        await come();
        await expect(page.getByRole('progressbar')).toHaveCount(0);
        const faults = await textFaults(page);
        expect
          .soft(
            faults.filter((fault) => fault.texts.some(isText)),
            title,
          )
          .toEqual([]);
      });
    const goBack = () => press(page, textOf('common.back'));

    await checkAt('begins', async () => {
      await open(page, 'intl', language);
      await expect(page.getByRole('button', { name: textOf('register.loginBtn') })).toBeVisible();
    });
    await checkAt('signs in', async () => {
      await press(page, textOf('register.loginBtn'));
      await field(page, textOf('login.inputEmail')).fill('installer@example.com');
      await field(page, textOf('login.ipnutPwd')).fill('Network-2026');
    });
    await checkAt('sees his projects', async () => {
      await press(page, textOf('login.login'));
      await expect(page.getByRole('heading', { name: textOf('home.projects') })).toBeVisible();
      await expect(page.getByRole('button', { name: SITE }).first()).toBeVisible();
    });
    await checkAt('chooses among their types', () => press(page, textOf('projectV2.projectType')));
    await checkAt('opens a project, with its tools', async () => {
      await press(page, textOf('common.confirm'));
      await page.getByRole('button', { name: SITE }).first().click();
      await page.getByRole('button', { name: textOf('projectV2.cloudManage') }).click();
      await expect(page.getByRole('button', { name: `${textOf('NetInfoDetail.devicesNow')} 5/5` })).toBeVisible();
    });
    await checkAt('sees its devices', () =>
      page.getByRole('button', { name: textOf('NetInfoDetail.devicesNow') }).click(),
    );
    await checkAt('opens the gateway', () => page.getByRole('button', { name: GATEWAY }).last().click());
    await checkAt('sees the clients', async () => {
      await goBack();
      await goBack();
      await page.getByRole('button', { name: textOf('devDetail.clientsNow') }).click();
    });
    await checkAt('reaches a recorder from afar', async () => {
      await goBack();
      await page.getByRole('tab', { name: textOf('ipc.remoteAccess') }).click();
      await expect(page.getByRole('button', { name: textOf('smartScene.byPC') })).toBeVisible();
    });
    await checkAt('sees all tools', async () => {
      await press(page, textOf('NetInfoDetail.moreSet'));
    });
    await checkAt('looks at the Wi-Fi', () => press(page, textOf('toolkit.wifiManage')));
    await checkAt('ends at his own page', async () => {
      await goBack();
      await goBack();
      await page.getByRole('tab', { name: textOf('home.me'), exact: true }).click();
    });
  };

  for (const language of ['zh', 'vi', 'tr', 'ru', 'id', 'th', 'es', 'my']) {
    test(`${language}: every text fits`, ({ browser }) => checkPages(browser, language));
  }

  test('the texts of a language with higher letters fit, if it is chosen in the settings', async ({ browser }) => {
    const page = await browser.newPage({ baseURL: sim.url, viewport: NARROWEST });
    await begin(page, 'intl', 'installer@example.com', 'Network-2026');
    await step(page, 'chooses Burmese', async () => {
      await openTab(page, 'Me');
      await press(page, /^Settings/);
      await press(page, /^Language/);
      await page.getByRole('radio', { name: /Burmese/ }).click();
      await expect(page.getByRole('heading', { name: sayIn(readTexts('my'))('home.projects') })).toBeVisible();
      await expect(page.getByRole('button', { name: SITE }).first()).toBeVisible();
      expect(await textFaults(page)).toEqual([]);
    });
  });
});
