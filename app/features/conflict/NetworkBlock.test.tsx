import { render, screen } from '@testing-library/react-native';
import { NetworkBlock } from './NetworkBlock';
import type { ConflictNetworkEntry } from './useConflicts';

test('while the devices are being added, the form stays, but takes no entries', () => {
  const entry: ConflictNetworkEntry = {
    networkId: 'branch',
    networkName: 'Old branch',
    conflictList: [{ sn: 'K1', deviceType: 'KIV', networkId: 'branch' }],
    state: 'init',
    failString: '',
    wrongPassword: false,
    failDevices: '',
    joined: [],
    onInput: 'Branch-2026',
    tabsIndex: 0,
  };
  const draw = (state: ConflictNetworkEntry['state']) => (
    <NetworkBlock entry={{ ...entry, state }} onChange={jest.fn()} onAdd={jest.fn()} />
  );
  const field = () => screen.getByDisplayValue('Branch-2026').props.editable;
  render(draw('init'));
  expect(field()).toBe(true);
  screen.rerender(draw('loading'));
  expect(field()).toBe(false);
  expect(screen.getByRole('button', { name: 'Add' })).toBeBusy();
  expect(screen.getByText(/The devices are joining/)).toBeOnTheScreen();
});
