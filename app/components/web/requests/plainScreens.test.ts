/*
 * Guards the link between plainScreens and the route tables: in each edition, every listed name
 * must lead, directly or through a replacement, to a screen that exists there.
 */
import { getModuleScreens } from '#/core/routes';
import { configure } from '#/core/settings';
import { routeTables } from '#/start/routeTables';
import { plainScreens, screensFor } from './plainScreens';

const installersTabs = ['Project', 'Discovery', 'Create', 'Scheme', 'UserCenter'];
const homesTabs = ['Project', 'Services'];

test.each([
  ['intl', installersTabs],
  ['default', installersTabs],
  ['homeIntl', homesTabs],
  ['homeDefault', homesTabs],
] as const)('in %s every screen that a message may name can be opened', (edition, tabs) => {
  configure({ edition });
  const screens = routeTables().flatMap((table) => Object.keys(getModuleScreens(table, edition, 'en')));
  const there = new Set<string>([...screens, ...tabs]);
  // Collects the names without any reachable screen, so a failure shows which ones need a
  // replacement.
  const lost = [...plainScreens.keys()].filter((name) => !screensFor(`${name}`).some((screen) => there.has(screen)));
  expect(lost).toEqual([]);
});
