import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { flatten, formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import { savePort } from '#/model/switch/savePort';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { PortCard } from './PortCard';
import type { SwitchSession } from './session';
import type { SwitchInUse } from './switchInUse';

jest.mock('#/model/switch/savePort');

const ports = flatten<ShownPort>(
  formateSwitchPortInfo([[1, 2].map((order): SwitchPort => ({ port: order - 1, order, alias: `Gi${order}` }))]).portArr,
);

test('while a port is being switched off, the next one can be switched, too', async () => {
  let finish = () => {};
  jest.mocked(savePort).mockReturnValue(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  const session = { amend: jest.fn(), refresh: jest.fn() } as unknown as SwitchSession;
  const device = { item: { serialNumber: 'SWITCH1' }, network: {}, fromNimbo: true, isLoq: true } as SwitchInUse;
  const cardOf = (index: number) => {
    const port = ports[index] as ShownPort;
    return <PortCard {...{ device, session, port }} isReadOnly={false} hasVlans={false} onOpen={() => {}} />;
  };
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
