import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { waitFor } from './waitFor';

test.each([true, false])('a button ends a long wait, unless the work goes on anyway: %s', async (mayStop) => {
  jest.useFakeTimers();
  render(<OverlayHost />);
  let flag: StopFlag | undefined;
  const work = (given: StopFlag) => {
    flag = given;
    return new Promise(() => {});
  };
  act(() => void waitFor(work, mayStop));
  const cancel = () => screen.queryByText(I18n.t('common.cancel'));
  expect(cancel()).toBeNull();
  await act(() => jest.advanceTimersByTimeAsync(2500));
  expect(!!cancel()).toBe(mayStop);
  if (mayStop) fireEvent.press(screen.getByText(I18n.t('common.cancel')));
  act(() => jest.advanceTimersByTime(1000));
  expect([flag?.stop, !!screen.queryByText(I18n.t('projectV2.requestData'))]).toEqual([mayStop, !mayStop]);
});
