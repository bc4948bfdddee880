import { noteSentAway, noteUpdated } from '#/model/devices/sentAway';
import { createListTimer } from './renewal';

test('the open list is renewed every two minutes while devices are updated', async () => {
  jest.useFakeTimers();
  const list = { isWhole: () => true, isSettled: () => true, renew: jest.fn(async () => {}) };
  const timer = createListTimer();
  await timer.renew(list);
  const stop = timer.watch(list, () => void timer.renew(list));
  const countRenewals = () => {
    list.renew.mockClear();
    jest.advanceTimersByTime(10 * 60000);
    return list.renew.mock.calls.length;
  };
  noteSentAway({ lnid: 'inn' }, 'updating');
  expect(countRenewals()).toBe(5);
  noteUpdated('inn');
  expect(countRenewals()).toBe(0);
  stop();
  jest.useRealTimers();
});
