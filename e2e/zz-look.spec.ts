import { test } from '@playwright/test';
import { begin, project } from './road';

test('look', async ({ page }) => {
  test.setTimeout(120000);
  await page.setViewportSize({ width: 390, height: 1100 });
  await begin(page, 'intl', 'installer@example.com', 'Network-2026');
  let n = 0;
  const shot = async (name: string) => {
    await page.waitForTimeout(1500);
    await page.screenshot({ path: `/tmp/shots/look/${++n}${name}.png` });
  };
  await project(page, 'Harbor View Hotel').click();
  await page.getByRole('button', { name: 'Manage through the cloud' }).click();
  await page.getByRole('button', { name: /^Devices online/ }).click();
  await shot('list');
  await page
    .getByRole('button', { name: /[Cc]ore/ })
    .first()
    .click();
  await page.waitForTimeout(6000);
  await shot('switch');
  const ports = page.getByRole('button', { name: /^Port|^Gi|^5,|^5 / });
  console.log(await page.getByRole('button').allInnerTexts());
  await ports
    .first()
    .click()
    .catch(() => {});
  await shot('port');
});
