import { act, render } from '@testing-library/react-native';
import { appEvents } from '#/core/events';
import { PartsInFront } from '#/core/inFront';
import { useToolAfterSwitchover } from './useToolAfterSwitchover';

const Page = ({ isRead, forget }: { isRead: boolean; forget: () => void }) => {
  useToolAfterSwitchover('networkReset', isRead, forget);
  return null;
};

test.each([
  ['waits', [[{ key: 'networkReset' }]]],
  ['opens another page', []],
])('once the page is read, the tool opens only for a user who still waits for it: he %s', async (deed, openedTools) => {
  const open = jest.fn();
  const listener = appEvents.addListener('listenDoToolbox', open);
  const forget = jest.fn();
  const pageWith = (isFocused: boolean, isRead: boolean) => (
    <PartsInFront isFocused={isFocused}>
      <Page {...{ isRead, forget }} />
    </PartsInFront>
  );
  const page = render(pageWith(true, false));
  expect(forget).not.toHaveBeenCalled();
  const isFocused = deed !== 'opens another page';
  await act(async () => page.rerender(pageWith(isFocused, isFocused)));
  expect(forget).toHaveBeenCalledTimes(1);
  expect(open.mock.calls).toEqual(openedTools);
  listener.remove();
});
