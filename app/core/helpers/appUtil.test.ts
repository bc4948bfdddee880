import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { appUtil } from './appUtil';

test('the phone keeps the id that it was given first', () => {
  store.dispatch(appActions.setPhoneMac(''));
  const { staId } = appUtil._getStaIdAndNimboAuth();
  expect(staId).toMatch(/^\d{13}-[\da-f]{8}$/);
  expect(appUtil._getStaIdAndNimboAuth().staId).toBe(staId);
  expect(store.getState().app.phoneMac).toBe(staId);
});

test('dates and times', () => {
  const morning = new Date(2024, 1, 28, 9, 5, 7);
  jest.useFakeTimers({ now: morning });
  expect([appUtil.getNowDate(), appUtil.getTommorDate()]).toEqual(['2024-02-28', '2024-02-29']);
  expect(appUtil.getTimeFomat()).toBe('2024-02-28 9:5:07');
  expect(appUtil.getTimeFomatByStr(morning.getTime())).toBe('2024-02-28 09:05:07');
  jest.useRealTimers();
});
