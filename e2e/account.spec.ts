import { type BrowserContext, expect, type Page } from '@playwright/test';
import {
  acknowledge,
  activate,
  addProject,
  begin,
  codeFor,
  expireLogins,
  field,
  newAccount,
  newMail,
  newNumber,
  open,
  openTab,
  PASSWORD,
  press,
  project,
  restart,
  signIn,
  step,
  test,
} from './road';

/** Tells whether a service gets a password or a code, and returns a login key. */
const isLogin = ({ pathname }: URL) => /\/(login|register|forgotten)(\/|$)/.test(pathname);

/** Returns a function that finds secrets in what the application has logged, stored or sent to other services. */
const watchSecrets = async (context: BrowserContext) => {
  const secrets = new Set<string>();
  const foundSecrets: string[] = [];
  const searchIn = (where: string, text: string | null) => {
    for (const secret of secrets) if (text?.includes(secret)) foundSecrets.push(`${where}: ${text.slice(0, 300)}`);
  };
  const rememberSecrets = ({ password, captcha, key }: Record<string, string>) => {
    for (const secret of [password, captcha, key]) if (secret) secrets.add(secret);
  };
  await context.route(isLogin, async (route) => {
    rememberSecrets(route.request().postDataJSON());
    const response = await route.fetch();
    rememberSecrets(await response.json());
    await route.fulfill({ response });
  });
  context.on('console', (line) => searchIn('log', line.text()));
  context.on('request', (request) => {
    const url = new URL(request.url());
    if (!isLogin(url)) searchIn(url.pathname, request.postData());
  });
  return async (page: Page) => {
    const storedValues = await page.evaluate(
      () =>
        new Promise<unknown[]>((resolve) => {
          const opening = indexedDB.open('keyval-store');
          opening.onsuccess = () => {
            const reading = opening.result.transaction('keyval').objectStore('keyval').getAll();
            reading.onsuccess = () => resolve([location.href, ...Object.values(localStorage), ...reading.result]);
          };
        }),
    );
    for (const text of storedValues) searchIn('address or storage', `${text}`);
    return { secrets: secrets.size, heard: foundSecrets };
  };
};

const register = async (page: Page) => {
  await field(page, 'Password').fill(PASSWORD);
  await page.getByRole('checkbox', { name: 'I accept the User Agreement' }).click();
  await page.getByRole('button', { name: 'Register' }).click();
};

const registerNumber = async (page: Page, number: string) => {
  await page.getByRole('button', { name: 'Send code' }).click();
  await field(page, 'Code').fill(await codeFor(page.request, number));
  await register(page);
  await expect(page.getByRole('heading', { name: 'Projects' })).toBeVisible();
};

const signOut = async (page: Page) => {
  await openTab(page, 'Me');
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Sign out' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
  await expect(field(page, 'Password')).toBeVisible();
};

const editions = [
  {
    edition: 'intl',
    newName: newMail,
    join: async (page: Page, mail: string) => {
      await step(page, 'registers his mail address', async () => {
        await field(page, 'Email address').fill(mail);
        await register(page);
        await expect(page.getByRole('heading', { name: 'You are registered' })).toBeVisible();
      });
      await step(page, 'starts right away', async () => {
        await page.getByRole('button', { name: 'Sign in now' }).click();
        await expect(page.getByRole('dialog', { name: 'Activate your account' })).toBeVisible();
      });
      await step(page, 'activates the account later', async () => {
        await page.getByRole('button', { name: 'Later' }).click();
        await expect(page.getByRole('button', { name: 'Activate' })).toBeVisible();
        await activate(page.request, mail);
        await openTab(page, 'Me');
        await expect(page.getByRole('button', { name: 'Settings' })).toBeVisible();
        await expect(page.getByRole('button', { name: 'Activate' })).toBeHidden();
      });
    },
  },
  {
    edition: 'default',
    newName: newNumber,
    join: async (page: Page, number: string) => {
      await step(page, 'registers his phone number', async () => {
        await field(page, 'Phone number').fill(number);
        await registerNumber(page, number);
      });
    },
  },
] as const;

for (const { edition, newName, join } of editions) {
  test(`${edition}: an installer joins, works and leaves`, async ({ page, context, request }) => {
    const account = newName();
    const findSecrets = await watchSecrets(context);
    await open(page, edition);
    await page.getByRole('button', { name: 'Sign in' }).click();
    await page.getByRole('link', { name: 'Register' }).click();
    await join(page, account);

    await addProject(request, account, 'Corner Bakery');
    const again = await restart(page);
    if (edition === 'intl') {
      await step(again, 'is asked about his work, and leaves the answers for the next time', async () => {
        const invitation = again.getByRole('dialog', { name: 'Tell us about your work' });
        await invitation.getByRole('button', { name: 'OK' }).click();
        await expect(again.getByText('What do you do most?')).toBeVisible();
        await press(again, 'Back');
      });
    }
    await step(again, 'has started the application anew and is still signed in', async () => {
      await expect(project(again, 'Corner Bakery')).toBeVisible();
    });

    await expireLogins(request, account);
    await step(again, 'is signed out by the cloud in the middle of work', async () => {
      await openTab(again, 'Me');
      await expect(again.getByText('You have been signed out. Sign in again.')).toBeVisible();
    });
    await step(again, 'signs in again and finds everything in place', async () => {
      await again.getByRole('button', { name: /^Sign in/ }).click();
      await expect(field(again, /Email address|Phone number/)).toHaveValue(account);
      await signIn(again, account);
      await expect(project(again, 'Corner Bakery')).toBeVisible();
    });
    // A password, the login keys, and the code for a phone number.
    expect(await findSecrets(again)).toEqual({ secrets: 4, heard: [] });

    await step(again, 'signs out', () => signOut(again));
    const lastPage = await restart(again);
    await step(lastPage, 'stays signed out', async () => {
      await expect(lastPage.getByRole('button', { name: 'Sign in' })).toBeVisible();
    });
  });

  test(`${edition}: an installer whose login has run out works on site`, async ({ page, request }) => {
    const account = await newAccount(request, edition, ['Corner Bakery']);
    await begin(page, edition, account);
    await expect(project(page, 'Corner Bakery')).toBeVisible();
    await expireLogins(request, account);
    await openTab(page, 'Me');
    await expect(page.getByText('You have been signed out. Sign in again.')).toBeVisible();
    const again = await restart(page);
    await step(again, 'starts anew and has his projects, whose state is unknown', async () => {
      await expect(project(again, 'Corner Bakery')).toContainText('Unknown');
    });
    await step(again, 'finds the way back in', async () => {
      await again.getByRole('status').getByRole('button', { name: 'Sign in' }).click();
      await signIn(again, account);
      // The list is back once the cloud has answered.
      await expect(project(again, 'Corner Bakery')).toBeVisible();
      await expect(again.getByText('You are signed out.')).toBeHidden();
    });
    await expireLogins(request, account);
    await step(again, 'is signed out once more, and hands the phone on without his projects', async () => {
      await openTab(again, 'Me');
      await expect(again.getByText('You have been signed out. Sign in again.')).toBeVisible();
      await signOut(again);
      const nextPage = await restart(again);
      await expect(nextPage.getByRole('button', { name: 'Sign in' })).toBeVisible();
      await expect(project(nextPage, 'Corner Bakery')).toBeHidden();
    });
  });

  test(`${edition}: an installer has forgotten his password`, async ({ page, context, request }) => {
    const account = await newAccount(request, edition);
    await open(page, edition);
    await page.getByRole('button', { name: 'Sign in' }).click();

    await step(page, 'signs in without a connection', async () => {
      await expect(field(page, 'Password')).toBeVisible();
      await context.setOffline(true);
      await signIn(page, account, 'Forgotten-1');
      await expect(page.getByRole('alertdialog')).toContainText('Check the connection');
    });
    await acknowledge(page, 'Check the connection');
    await context.setOffline(false);

    await step(page, 'signs in with a wrong password', async () => {
      await signIn(page, account, 'Forgotten-1');
      await expect(page.getByRole('alertdialog')).toContainText('password is wrong');
    });
    await acknowledge(page, 'password is wrong');

    await page.getByRole('link', { name: 'Forgot password?' }).click();
    if (edition === 'intl') {
      await step(page, 'mistypes his address, and corrects it', async () => {
        await field(page, 'Account').fill(`x${account}`);
        await page.getByRole('button', { name: 'Send code' }).click();
        await expect(page.getByRole('alert')).toContainText('There is no account with this address');
        await field(page, 'Account').fill(account);
        await expect(page.getByRole('alert')).toBeHidden();
      });
    }
    await step(page, 'asks for a code', async () => {
      await expect(field(page, /^(Account|Phone number)$/)).toHaveValue(account);
      await page.getByRole('button', { name: 'Send code' }).click();
      if (edition === 'intl') await acknowledge(page, 'We have sent you a code');
      await expect(page.getByRole('button', { name: /^Send again/ })).toBeVisible();
    });
    await step(page, 'mistypes the code', async () => {
      await field(page, 'Code').fill('12345');
      await field(page, 'New password').fill('Remembered-2');
      await field(page, 'Repeat the new password').fill('Remembered-2');
      await page.getByRole('button', { name: 'Set new password' }).click();
      await expect(page.getByRole('alertdialog')).toContainText('The code is wrong');
    });
    await acknowledge(page, 'The code is wrong');
    await step(page, 'sets a new password', async () => {
      await field(page, 'Code').fill(await codeFor(request, account));
      await page.getByRole('button', { name: 'Set new password' }).click();
      await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
    });
    await step(page, 'is signed in with it', async () => {
      await page.getByRole('button', { name: 'Sign in' }).click();
      await expect(page.getByRole('heading', { name: 'Projects' })).toBeVisible();
    });
  });
}

test('default: an installer comes by WeChat', async ({ page }) => {
  const number = newNumber();
  const askWechat = async () => {
    await page.getByRole('button', { name: 'WeChat' }).click();
    await page.getByText('Allow').click();
  };
  await open(page, 'default');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await step(page, 'registers the number that he gives', async () => {
    await askWechat();
    await expect(page.getByRole('heading', { name: 'Which account is yours?' })).toBeVisible();
    await field(page, 'Phone number').fill(number);
    await field(page, 'Phone number').press('Enter');
    await registerNumber(page, number);
  });
  await signOut(page);
  await step(page, 'signs in without a password from then on', async () => {
    await askWechat();
    await expect(page.getByRole('heading', { name: 'Projects' })).toBeVisible();
  });
});

test('intl: how to activate the account stays open while the projects arrive', async ({ page, request }) => {
  const account = newMail();
  await request.post('/cloud/cx/account/register', { data: { email: account, password: PASSWORD } });
  await addProject(request, account, 'Harbor');
  await open(page, 'intl');
  let answer = () => {};
  const asked = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/networks/list**', async (call) => {
    await asked;
    await call.continue();
  });
  await page.getByRole('button', { name: 'Sign in' }).click();
  await signIn(page, account);
  const dialog = page.getByRole('dialog').filter({ hasText: /activat/i });
  await expect(dialog).toBeVisible();
  await dialog.evaluate((node) => node.setAttribute('data-opened', 'first'));
  answer();
  await expect(page.getByText('Harbor')).toBeAttached();
  // While a dialog closes, it is still on the page.
  await page.waitForTimeout(1000);
  await expect(page.locator('[data-opened]')).toBeVisible();
});
