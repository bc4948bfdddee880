import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { switchGuardsKey } from '#/model/readKeys';
import { isReadOnly } from '#/model/share/isShared';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { isSwitch, switchSettingsOf } from '../../../../simulator/site/switches';
import SceneLoopSwitch from './SceneLoopSwitch';
import { useLoopSwitches } from './useLoopSwitches';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
});
beforeEach(() => line.mend());
afterAll(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('if no switch accepts loop prevention, the programme stays open and its list says why', async () => {
  const onChanged = jest.fn();
  const params = { network: networkOf(sim, 'harborview0001') };
  const { result } = renderHook(() => useLoopSwitches(params, true, onChanged), { wrapper });
  await waitFor(() => expect(result.current.isRead).toBe(true), { timeout: 20000 });
  const turnOn = async () => {
    act(() => result.current.set(result.current.eligible, true, true));
    await waitFor(() => expect(result.current.isBusy).toBe(true));
    await waitFor(() => expect(result.current.isBusy).toBe(false), { timeout: 20000 });
  };
  line.fault = ({ method, route }) =>
    method !== 'GET' && /loop/.test(route) ? { code: 5, msg: 'For reading only' } : undefined;
  await turnOn();
  expect(result.current.switches.every(({ errorMsg }) => errorMsg)).toBe(true);
  expect(onChanged).not.toHaveBeenCalled();
  line.mend();
  // The network's page shows the change, too.
  const shown = switchGuardsKey(params.network);
  queryClient.setQueryData(shown, { loopProtectEnable: false });
  await turnOn();
  expect(onChanged).toHaveBeenCalledWith(true);
  expect(queryClient.getQueryState(shown)?.isInvalidated).toBe(true);
}, 60000);

test('the programme turns loop prevention on when it is set up, and not when it is only opened', async () => {
  const network = networkOf(sim, 'harborview0001');
  const switches = sim.world.devices.filter((device) => device.lanId === 'hotel' && isSwitch(device));
  const visit = async () => {
    // Another phone has switched them off.
    for (const device of switches) switchSettingsOf(device).guard.enable = false;
    queryClient.clear();
    render(<SceneLoopSwitch {...({ network, fromNimbo: true } as SceneCardProps)} />, { wrapper });
    await waitFor(() => expect(screen.getAllByRole('switch').length).toBeGreaterThan(2), { timeout: 20000 });
    await act(() => new Promise((resolve) => setTimeout(resolve, 1000)));
    screen.unmount();
    return switches.some((device) => switchSettingsOf(device).guard.enable);
  };
  const loops = { key: 'loop_prevention', isOpen: true };
  const list = (row: object) =>
    store.dispatch(appActions.setSmartSceneArray([{ key: 'cctv', isOpen: true, subList: [row] }]));
  list(loops);
  expect(await visit()).toBe(false);
  list({ ...loops, isOpenAllLoop: true });
  expect(await visit()).toBe(true);
  expect(await visit()).toBe(false);
}, 60000);

test('a user who may only read sees the switches, and opening the programme turns nothing on', async () => {
  const { id = 0, account } =
    sim.world.accounts.find((otherAccount) => otherAccount.account === 'colleague@example.com') ?? {};
  const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
  office?.shares.push({ accountId: id, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(account);
  const network: NetworkRecord = { ...networkOf(sim, 'maplestreet001'), isShared: true, syncNimboStatus: 'SYNCOK' };
  await withTenant(network, () => isReadOnly(network));
  render(<SceneLoopSwitch {...({ network, fromNimbo: true } as SceneCardProps)} />, { wrapper });
  await waitFor(() => expect(screen.getAllByRole('switch')).toHaveLength(2), { timeout: 20000 });
  for (const one of screen.getAllByRole('switch')) expect(one).toBeDisabled();
  expect(screen.getByText(I18n.t('projectV2.onlyReadSharedProject'))).toBeTruthy();
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(screen.queryByText(I18n.t('common.noPrermission'))).toBeNull();
});
