/*
 * Opens the form with a plan that is off, lets a save with the switch on fail, and expects that
 * switching off again can still be sent although it equals the plan first read.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { useScreenOnSite } from '../screenOnSite.fixture';
import NetTimedReboot from './NetTimedReboot';

const mockSave = jest.fn();
// Jest moves this call above the imports, so the factory may run before `mockSave` has its value.
// The arrow function looks it up only when a save is made.
jest.mock('./timedRestart', () => ({
  readTimedRestart: async () => ({
    plan: { isOn: false, schedule: '' },
    isMixed: false,
    offlineDevices: [],
    otherDevices: [],
  }),
  saveTimedRestart: (...change: unknown[]) => mockSave(...change),
}));

const { show } = useScreenOnSite();

test('what only some of the devices have taken can be taken back', async () => {
  const shown = jest.spyOn(overlays, 'show').mockImplementation();
  const params = { network: { lnid: 'office' } as never, fromNimbo: false };
  show(<NetTimedReboot route={{ key: 'a', name: 'NetTimedReboot', params }} />);
  const failToSave = async (isOn: boolean) => {
    // Also drops the calls of the round before, which must not count for this one.
    mockSave.mockReset().mockRejectedValue(new Error('One device was busy.'));
    shown.mockClear();
    fireEvent.press(await screen.findByRole('switch'));
    fireEvent.press(screen.getByText('Save'));
    await waitFor(() => expect(shown).toHaveBeenCalled());
    expect(mockSave).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ isOn }));
  };
  await failToSave(true);
  await failToSave(false);
});
