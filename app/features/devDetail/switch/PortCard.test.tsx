import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { type AlertButton, overlays } from '#/core/overlays';
import { flatten, formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import { savePort } from '#/model/switch/savePort';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { PortCard } from './PortCard';
import type { SwitchSession } from './session';
import type { SwitchInUse } from './switchInUse';

jest.mock('#/model/switch/savePort');
jest.mock('#/features/upgrade', () => ({ askWithRisk: (_: unknown, ask: (risk: string) => void) => ask('') }));

const ports = flatten<ShownPort>(
  formateSwitchPortInfo([[1, 2].map((order): SwitchPort => ({ port: order - 1, order, alias: `Gi${order}` }))]).portArr,
);

const session = { amend: jest.fn(), refresh: jest.fn() } as unknown as SwitchSession;
const device = { item: { serialNumber: 'SWITCH1' }, network: {}, fromNimbo: true, isLoq: true } as SwitchInUse;
const cardOf = (index: number, power: Partial<ShownPort> = {}) => {
  const port = { ...(ports[index] as ShownPort), ...power };
  return <PortCard {...{ device, session, port }} isReadOnly={false} hasVlans={false} onOpen={() => {}} />;
};

test('while a port is being switched off, the next one can be switched, too', async () => {
  let finish = () => {};
  jest.mocked(savePort).mockReturnValue(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  const control = () => screen.getByRole('switch');
  const isBusy = () => control().props.accessibilityState.busy;

  render(cardOf(0));
  fireEvent.press(control());
  expect(isBusy()).toBe(true);
  screen.rerender(cardOf(1));
  expect(isBusy()).toBe(false);
  fireEvent.press(control());
  expect(jest.mocked(savePort).mock.calls.map(([, port]) => port.port)).toEqual([0, 1]);
  screen.rerender(cardOf(0));
  expect(isBusy()).toBe(true);
  await act(async () => finish());
  expect(isBusy()).toBe(false);
  expect(session.amend).toHaveBeenCalledWith(0, { enable: 'false' });
});

test('the question before a port’s power goes off names the port, and so does an error', async () => {
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  jest.mocked(savePort).mockRejectedValue(new Error('busy'));
  render(cardOf(1, { poeStatus: 'On', poeAdminStatus: 'On' }));
  fireEvent.press(screen.getByRole('switch', { name: 'PoE' }));
  const question = shown.mock.lastCall?.[0] as { title?: string; buttons: AlertButton[] };
  expect(question.title).toBe('Port 2');
  await act(async () => question.buttons[1]?.onPress?.());
  expect(shown).toHaveBeenLastCalledWith(expect.objectContaining({ message: 'Port 2: busy' }));
});
