import { renderHook, waitFor } from '@testing-library/react-native';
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
import { messageOf, useInvitation } from './useInvitation';

const sim = useSimulator();
const line = useFaultyLine(sim);

test.each([
  ['intl', 'en'],
  ['default', 'zh'],
] as const)('a colleague takes over what he copied from the chat (%s, %s)', async (edition, language) => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  configure({ edition });
  await setLanguage(language);
  await signIn();
  const office = { ...networkOf(sim, 'maplestreet001'), networkName: 'Office 「2」 & <1>' };
  const { shareCode = '' } = await withTenant({}, () => shareNetToOthers(office.nimboGroupId));
  await clipboard.setString(`Hello!\n${messageOf(office, shareCode)}\n`);
  // One's own offer is none.
  store.dispatch(appActions.setNimboAuth({ ...store.getState().app.nimboAuth }));
  await noticeRecvShareNetwork();
  expect(store.getState().app.shareParse).toBeNull();

  store.dispatch(appActions.clearAccount());
  await signIn('colleague@example.com');
  await noticeRecvShareNetwork();
  expect(store.getState().app.shareParse).toMatchObject({ shareCode, networkName: office.networkName });
  expect(await importShareNet(shareCode)).toMatchObject({ success: true });
  expect(await importShareNet('a&b=1')).toMatchObject({ success: false, msg: 'The share code is not valid' });
  expect(line.asked.at(-1)?.route).toContain('shareCode=a%26b%3D1');
  store.dispatch(appActions.clearAccount());
});

test('a cloud that refuses without a reason leaves nobody waiting for the invitation', async () => {
  await signIn();
  const office = networkOf(sim, 'maplestreet001');
  line.fault = ({ route }) => (route.includes('cooperate/share') ? { code: 5 } : undefined);
  const { result } = renderHook(() => useInvitation(office, 3, ''));
  await waitFor(() => expect(result.current.error).toBe(I18n.t('common.unknownError')));
});

test('who changes his mind and back asks the cloud once for each choice', async () => {
  line.mend();
  const office = networkOf(sim, 'maplestreet001');
  const { result, rerender } = renderHook((mode: number) => useInvitation(office, mode, ''), { initialProps: 3 });
  for (const mode of [1, 3]) rerender(mode);
  await waitFor(() => expect(result.current.message).toBeTruthy());
  rerender(1);
  await waitFor(() => expect(result.current.message).toBeTruthy());
  expect(line.asked.filter(({ route }) => route.includes('cooperate/share'))).toHaveLength(2);
});

test('a share lasts until 2038, for reading and writing, unless it says otherwise', async () => {
  line.mend();
  await shareNetToOthers(12, null);
  const expiredAt = new Date(2038, 0, 12).getTime();
  expect(line.asked.at(-1)?.data).toEqual({ groupId: 12, expiredAt, operation: 3, aliasName: '' });
  expect(await shareNetToOthers(undefined)).toMatchObject({ success: false, status: 'ERROR' });
  expect(line.asked).toHaveLength(1);
});
