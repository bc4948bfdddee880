/*
 * Tests the search against a simulated cloud: the engines, the hook that searches while the user
 * types, the opening of results, the login in links and the marking of found words. The tests
 * share one store and one map of engines, filled in `beforeAll`, and run in order. What one of
 * them changes there stays for the next, so the login that a test clears is put back at its end.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import * as navigation from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { networkStore } from '#/model/store/networkStore';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { withSession } from '#/services/cloud/pageSession';
import { nimboPost } from '#/services/cloud/transport';
import { useSimulator } from '#/testing/simulator';
import { addSearchEngine, initEngines, openProjectsWith, searchAll, searchNavigateHandler } from './index';
import { piecesOf } from './pieces';
import { useSearch } from './useSearch';

useSimulator();

const ME = 'installer@example.com';

const network = (networkName: string, createTime: number, more: object = {}) => ({
  lnid: networkName,
  networkName,
  createTime,
  nimboUserId: ME,
  syncNimboStatus: 'SYNCOK' as const,
  ...more,
});

/**
 * Puts the class in front of the names it found, so a class without results becomes an array of
 * one, such as `['product']`.
 */
const find = async (text: string, classes: string[], limit = 3) => {
  const { results } = await searchAll([text], classes, limit);
  return results.map(({ bigClass, items }) => [bigClass, ...items.map(({ name }) => name)]);
};

beforeAll(async () => {
  initEngines();
  // Older bridges aren't networks in the cloud, but the list of projects has them, too.
  openProjectsWith(
    () => {},
    () => [network('Mill', 1)],
  );
  // The times expose a wrong filter or order: the two networks with 9 would lead the list if they
  // weren't left out, and the one on this phone has 2 but is expected before the Grand Hotel with
  // 3.
  for (const record of [
    network('Harbour Hotel', 1),
    network('Grand Hotel', 3),
    network('Hotel on this phone', 2, { nimboUserId: undefined, syncNimboStatus: 'NOSYNC' }),
    network('Deleted hotel', 9, { syncNimboStatus: 'DELETE' }),
    network('Hotel of somebody else', 9, { nimboUserId: 'colleague@example.com' }),
    network('Villa', 4),
    network('Shared villa', 5, { isShared: true }),
  ]) {
    await networkStore.createNetwork(record);
  }
  store.dispatch(
    appActions.setNimboAuth(await nimboPost('/login/password', { account: ME, password: 'Network-2026' })),
  );
});

// Each row has the typed text, the requested classes and what `find` returns. `searchAll` makes an
// entry for each requested class before it runs an engine, so an unknown class still comes back,
// as `['unheard of']`.
test.each<[string, string[], string[][]]>([
  // Projects that aren't in the cloud yet come first, then the newest. Only the first word counts.
  ['HOTEL small', ['project'], [['project', 'Hotel on this phone', 'Grand Hotel', 'Harbour Hotel']]],
  // The classes keep the order of the request, whichever engine answers first.
  [
    'hotel',
    ['scheme', 'project', 'product'],
    [['scheme', 'Small hotel'], ['project', 'Hotel on this phone', 'Grand Hotel', 'Harbour Hotel'], ['product']],
  ],
  ['mill', ['project'], [['project', 'Mill']]],
  ['switch', ['product', 'unheard of'], [['product', 'LQ10G-P switch'], ['unheard of']]],
  ['repair', ['op'], [['op', 'Device repair']]],
  [
    'reset',
    ['robot'],
    [
      [
        'robot',
        'How do I reset a device?',
        "I can't find the Wi-Fi of a new device",
        'Fewer devices are found than I installed',
      ],
    ],
  ],
  ...['Wi-Fi', 'wifi'].map((word): [string, string[], string[][]] => [
    word,
    ['robot'],
    [
      [
        'robot',
        "I can't find the Wi-Fi of a new device",
        'How do I allow the application to use Wi-Fi?',
        'How do I join a Wi-Fi by hand?',
      ],
    ],
  ]),
])('a search for "%s" in %s', async (text, classes, found) => {
  expect(await find(text, classes)).toEqual(found);
});

test('an engine that fails doesn’t stop the others, and each class is reported as soon as it is found', async () => {
  // Throws inside the `try` of `searchAll`, which logs it and goes on with the next waiting
  // engine. It stays registered, so later searches in these tests run it, too.
  addSearchEngine('broken', async () => {
    throw new Error('no');
  });
  const told: string[] = [];
  const { success } = await searchAll(['villa'], ['project', 'scheme'], 3, ({ bigClass }) => told.push(bigClass));
  expect([success, told]).toEqual([true, ['project', 'scheme']]);
  expect(await searchAll([], ['project'], 3)).toMatchObject({ success: false, msg: '参数错了' });
});

test('with an expired login, the search finds the same projects as the list', async () => {
  // Kept for the end of the test, because the test of the links reads `userFlag` and `key` from
  // this login.
  const login = store.getState().app.nimboAuth;
  store.dispatch(appActions.clearAccount());
  expect(await find('villa', ['project'])).toEqual([['project', 'Villa']]);
  // Quotes are not searched without a login, which is no failure.
  expect(await searchAll(['villa'], ['scheme'], 3)).toMatchObject({ error: undefined });
  store.dispatch(appActions.setNimboAuth(login as NimboAuth));
});

test('a text that is typed again is searched again, and not reported as missing meanwhile', async () => {
  const { result, rerender } = renderHook(useSearch, { initialProps: 'villa' });
  await waitFor(() => expect(result.current.state).toBe('done'));
  // Each text has its own `act`, so that the effect for the empty one clears the results before
  // the old text returns. Without classes, `done` would mean that nothing was found.
  act(() => rerender(''));
  act(() => rerender('villa'));
  expect(result.current).toMatchObject({ classes: [], state: 'searching' });
  await waitFor(() => expect(result.current).toMatchObject({ classes: [{ bigClass: 'project' }, {}], state: 'done' }));
});

test('only pages of the cloud get the login, and each field once', () => {
  const own = getS2b2cUrl();
  const { userFlag, key } = store.getState().app.nimboAuth ?? {};
  const account = encodeURIComponent(ME);
  // The login goes behind the `#` if there is one, and a field that is already there keeps its
  // value, such as `accessKey=x`. The last two addresses contain the cloud's own, in the query and
  // in the path, but their host is example.com, so they stay unchanged.
  const cases = [
    [`${own}/#/a`, `${own}/#/a?userFlag=${userFlag}&accountId=${account}&accessKey=${key}`],
    [`${own}/?accessKey=x`, `${own}/?accessKey=x&userFlag=${userFlag}&accountId=${account}`],
    ['https://example.com/a', 'https://example.com/a'],
    [`https://example.com/?to=${own}`, `https://example.com/?to=${own}`],
    [`${own.replace('://', '://me@example.com:80/')}`, `${own.replace('://', '://me@example.com:80/')}`],
  ];
  expect(cases.map(([address = '']) => withSession(address))).toEqual(cases.map(([, expected]) => expected));
});

test('a notice opens screens without parameters, and a link that leads nowhere is reported', async () => {
  // The handler stops at the first name that `navigateByName` accepts, so the mocked `true` leads
  // to one call for each screen.
  const open = jest.spyOn(navigation, 'navigateByName').mockReturnValue(true);
  const follow = (openMode: string, pageName: string) => searchNavigateHandler({ openMode, pageName });
  for (const screen of ['Feedback', 'Discovery', 'SystemNotice']) {
    expect(await follow('local', screen)).toBe(true);
    expect(open).toHaveBeenLastCalledWith(screen, {});
  }
  // This screen needs a device.
  expect(await follow('local', 'DevDetailInfo')).toBe(false);
  // `Feedback` is no web address, so the handler gives up before it would open a web page.
  expect(await follow('webview', 'Feedback')).toBe(false);
  expect(open).toHaveBeenCalledTimes(3);
  open.mockRestore();
});

test('the after-sales service gets the names of the user and his company', async () => {
  store.dispatch(
    appActions.getTeamMembers({ team: { teamName: 'Brightline' }, teamMember: { fullName: 'Alex Moreno' } }),
  );
  const { results } = await searchAll(['repair'], ['op'], 3);
  expect(results[0]?.items[0]?.rst.link).toContain('&userName=Alex%20Moreno&companyName=Brightline');
});

test('the words that were found are marked wherever they stand', () => {
  const marked = (text: string, ...words: string[]) =>
    piecesOf(text, words)
      .map((piece) => (piece.isFound ? `[${piece.text}]` : piece.text))
      .join('');
  expect(marked('Hotel Photel', 'hotel')).toBe('[Hotel] P[hotel]');
  // Case and accents don't count, but the marks cover the original letters: `peno` has four, so
  // the last `n` stays outside.
  expect(marked('La CÁMARA del Peñón', 'camara', 'peno')).toBe('La [CÁMARA] del [Peñó]n');
  // In lower case `İ` becomes two characters, which shifts the positions after it, and `Đ` doesn't
  // decompose into a letter and an accent.
  expect(marked('İstanbul, Điện', 'istanbul', 'dien')).toBe('[İstanbul], [Điện]');
  expect(marked('Villa', '', 'x')).toBe('Villa');
});
