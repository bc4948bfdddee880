/*
 * Steps a fake clock through ten-minute windows and counts the renewals the list timer asks for.
 */
import { noteSentAway, noteUpdated } from '#/model/devices/sentAway';
import { createListTimer } from './renewal';

test('the open list is renewed every two minutes while devices are updated', () => {
  jest.useFakeTimers();
  const timer = createListTimer();
  timer.noteRenewal();
  // Each renewal resets the list's age; otherwise it would reach 20 minutes at the second window's
  // last tick, giving 1 instead of 0.
  const renew = jest.fn(timer.noteRenewal);
  const stop = timer.watch(() => true, renew);
  const countRenewals = () => {
    renew.mockClear();
    jest.advanceTimersByTime(10 * 60000);
    return renew.mock.calls.length;
  };
  noteSentAway({ lnid: 'inn' }, 'updating');
  expect(countRenewals()).toBe(5);
  noteUpdated('inn');
  expect(countRenewals()).toBe(0);
  stop();
  jest.useRealTimers();
});
