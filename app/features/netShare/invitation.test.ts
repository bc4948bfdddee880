/*
 * Follows an invitation from its making to its acceptance, and checks how often the cloud is asked
 * for a share code. The first test plays both sides: one account copies the message, another finds
 * it in the clipboard and imports the code. The others look at the requests that went over the
 * line, because a needless or wrong one would not show in the result.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n, setLanguage } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { importShareNet } from '#/model/share/importShareNet';
import { noticeRecvShareNetwork } from '#/model/share/noticeRecvShareNetwork';
import { shareNetToOthers } from '#/model/share/shareNetToOthers';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { clipboard } from '#/platform/clipboard';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { invitationText, useInvitation } from './useInvitation';

const sim = useSimulator();
const line = useFaultyLine(sim);

// Runs for both editions, since the edition selects the wording that the receiving side has to
// parse.
test.each([
  ['intl', 'en'],
  ['default', 'zh'],
] as const)('a colleague takes over a network with a copied invitation (%s, %s)', async (edition, language) => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  configure({ edition });
  await setLanguage(language);
  await signIn();
  // The brackets, the ampersand and the digits in the name must not confuse the parsing of the
  // message.
  const office = { ...networkOf(sim, 'maplestreet001'), networkName: 'Office 「2」 & <1>' };
  const { shareCode = '' } = await withTenant({}, () => shareNetToOthers(office.nimboGroupId));
  // The greeting and the line breaks stand for text that a user may copy along with the
  // invitation.
  await clipboard.setString(`Hello!\n${invitationText(office, shareCode)}\n`);
  // The user's own invitation is ignored.
  store.dispatch(appActions.setNimboAuth({ ...store.getState().app.nimboAuth }));
  await noticeRecvShareNetwork();
  expect(store.getState().app.shareParse).toBeNull();

  store.dispatch(appActions.clearAccount());
  await signIn('colleague@example.com');
  await noticeRecvShareNetwork();
  expect(store.getState().app.shareParse).toMatchObject({ shareCode, networkName: office.networkName });
  expect(await importShareNet(shareCode)).toMatchObject({ success: true });
  expect(await importShareNet('a&b=1')).toMatchObject({ success: false, msg: 'The share code is not valid' });
  // Unescaped, the `&` would end the parameter early and the cloud would get the code `a`.
  expect(line.requests.at(-1)?.route).toContain('shareCode=a%26b%3D1');
  store.dispatch(appActions.clearAccount());
});

const codes = () => line.requests.filter(({ route }) => route.includes('cooperate/share'));

test('nothing is shared before the user asks for it, and then once for each choice', async () => {
  await signIn();
  line.mend();
  const { result } = renderHook(() => useInvitation(networkOf(sim, 'maplestreet001')));
  expect(codes()).toEqual([]);
  const passOn = jest.fn();
  const invite = async (mode: number) => {
    passOn.mockClear();
    act(() => result.current.run({ mode, receiver: 'Colleague' }, passOn));
    await waitFor(() => expect(result.current.isBusy).toBe(false));
    // Gives the messages passed on in this round: one after a success, an empty list after a
    // failure.
    return passOn.mock.calls.flat();
  };
  const [first] = await invite(3);
  expect(first).toBeTruthy();
  expect(await invite(1)).not.toEqual([first]);
  expect(await invite(3)).toEqual([first]);
  // Three invitations made two requests, because the second one with mode 3 reused the stored
  // message.
  expect(codes().map(({ data }) => data)).toMatchObject([
    { operation: 3, aliasName: 'Colleague' },
    { operation: 1, aliasName: 'Colleague' },
  ]);

  line.fault = ({ route }) => (route.includes('cooperate/share') ? { code: 5 } : undefined);
  expect(await invite(2)).toEqual([]);
  expect(result.current.fault).toBe(I18n.t('common.failed'));
  line.mend();
  // A failure stores nothing, so the same choice asks the cloud again and succeeds.
  expect(await invite(2)).toHaveLength(1);
});

test('a share lasts until 2038, for reading and writing, unless it says otherwise', async () => {
  line.mend();
  await shareNetToOthers(12, null);
  // Months count from 0, so this is 12 January 2038 in local time.
  const expiredAt = new Date(2038, 0, 12).getTime();
  expect(line.requests.at(-1)?.data).toEqual({ groupId: 12, expiredAt, operation: 3, aliasName: '' });
  expect(await shareNetToOthers(undefined)).toMatchObject({ success: false, status: 'ERROR' });
  // Without a group, the call fails before anything is sent; the one request is from the share
  // above.
  expect(line.requests).toHaveLength(1);
});
