import { act, render } from '@testing-library/react-native';
import { appEvents } from '#/core/events';
import { PartsInFront } from '#/core/inFront';
import { useToolAfterSwitchover } from './useToolAfterSwitchover';

const Page = ({ isRead, forget }: { isRead: boolean; forget: () => void }) => {
  useToolAfterSwitchover('networkReset', isRead, forget);
  return null;
};

test('a tool opens once the page is read, unless the user has opened another page before', async () => {
  const open = jest.fn();
  const listener = appEvents.addListener('listenDoToolbox', open);
  for (const isFocused of [true, false]) {
    open.mockClear();
    const forget = jest.fn();
    const pageWith = (isPageFocused: boolean, isRead: boolean) => (
      <PartsInFront isFocused={isPageFocused}>
        <Page {...{ isRead, forget }} />
      </PartsInFront>
    );
    const page = render(pageWith(true, false));
    expect(forget).not.toHaveBeenCalled();
    await act(async () => page.rerender(pageWith(isFocused, isFocused)));
    expect(forget).toHaveBeenCalledTimes(1);
    expect(open.mock.calls).toEqual(isFocused ? [[{ key: 'networkReset' }]] : []);
  }
  listener.remove();
});
