/*
 * Runs `NpsScoreBar` inside a real `OverlayHost`, so that its toasts and its question appear on
 * the screen and can be pressed. Links are mocked and the tracker is stubbed, which leaves the
 * reported events to be compared at the end.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { analytics } from '#/platform/analytics';
import * as links from '#/platform/links';
import { OverlayHost } from '../overlay/OverlayHost';
import { NpsScoreBar } from './NpsScoreBar';

jest.mock('#/platform/links', () => ({ canOpenLink: jest.fn(), openLink: jest.fn() }));
const canOpen = jest.mocked(links.canOpenLink);

test('only a confirmed score and a real call are reported', async () => {
  jest.useFakeTimers();
  const track = jest.spyOn(analytics, 'track').mockReturnValue(undefined as never);
  // Lets pending promises and timers finish, inside `act` so that React applies the resulting
  // updates.
  const settle = () => act(async () => jest.advanceTimersByTime(500));
  const press = async (name: string | RegExp) => {
    fireEvent.press(screen.getByText(name));
    await settle();
  };
  render(
    <OverlayHost>
      <NpsScoreBar evName="tools" evTelName="toolsCall" />
    </OverlayHost>,
  );

  // The phone refuses the link first: a toast appears and nothing is opened.
  canOpen.mockResolvedValueOnce(false);
  await press(/Call/);
  expect(screen.getByText("This phone can't make calls")).toBeTruthy();
  expect(links.openLink).not.toHaveBeenCalled();
  canOpen.mockResolvedValueOnce(true);
  await press(/Call/);
  expect(links.openLink).toHaveBeenCalledWith(expect.stringMatching(/^tel:/));

  // Cancelling leaves 7 marked but sends nothing; only the confirmed 8 may reach the tracker.
  await press('7');
  await press('Cancel');
  expect(screen.getByRole('radio', { name: '7', checked: true })).toBeTruthy();
  await press('8');
  await press('OK');
  expect(screen.queryByText('How satisfied are you?')).toBeNull();
  expect(track.mock.calls.map(([, fields]) => fields)).toEqual([
    expect.objectContaining({ eventName: 'toolsCall' }),
    expect.objectContaining({ eventName: 'tools', score: 8 }),
  ]);
  jest.useRealTimers();
});
