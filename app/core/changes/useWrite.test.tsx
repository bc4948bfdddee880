import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { type ReactNode, useState } from 'react';
import { AlreadyTold } from '#/core/changes/AlreadyTold';
import { Canceled } from '#/core/changes/Canceled';
import { HalfMade, Unanswered } from '#/core/changes/ensureSuccess';
import { InFrontProvider } from '#/core/inFront';
import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { leftoverOf, useWrite } from './useWrite';

type Reply = { success: boolean; msg?: string; name?: string };

let isFocused = true;
const focusListeners = new Set<() => void>();
const addListener = (_: string, listener: () => void) => {
  focusListeners.add(listener);
  return () => focusListeners.delete(listener);
};
const comeBack = () =>
  act(() => {
    for (const listener of focusListeners) listener();
  });
let navigatorType = 'stack';
const navigation = { isFocused: () => isFocused, addListener, getState: () => ({ type: navigatorType }) };
const Screen = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={navigation as never}>
    <NavigationRouteContext value={{ key: 'form', name: 'Form' }}>
      <InFrontProvider>
        <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
      </InFrontProvider>
    </NavigationRouteContext>
  </NavigationContext>
);

const signIn = (key: string) => store.dispatch(appActions.setNimboAuth({ account: 'a', userFlag: 'u', key }));
const openDialogs = () => overlays.list().map(({ entry }) => entry);
const closeDialogs = () => {
  for (const { id } of overlays.list()) overlays.close(id);
};

beforeAll(() => {
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  jest.spyOn(navigationRef, 'getCurrentOptions').mockReturnValue({ title: 'Wi-Fi' });
});
beforeEach(() => {
  isFocused = true;
  signIn('first');
  closeDialogs();
});
afterEach(() => queryClient.clear());

/** A screen with a write that ends when the test calls `end`. */
const openScreen = ({ keys = [] as string[], showsFault = true, name = undefined as string | undefined } = {}) => {
  const runs: { name: string; end: (reply: Reply | Error) => Promise<void> }[] = [];
  const work = (name: string) =>
    new Promise<Reply>((resolve, reject) => {
      const end = (reply: Reply | Error) =>
        act(async () => (reply instanceof Error ? reject(reply) : resolve(reply))) as Promise<void>;
      runs.push({ name, end });
    });
  const onDone = jest.fn();
  const hook = renderHook(
    () => {
      const [fault, setFault] = useState<string>();
      const write = useWrite(work, keys, onDone, { name, setFault: showsFault ? setFault : undefined });
      return { ...write, fault };
    },
    { wrapper: Screen },
  );
  return { runs, onDone, ...hook, run: (name: string) => act(() => hook.result.current.run(name)) };
};

test('a double press writes once; a failure is shown, and the user can try again', async () => {
  const { runs, result, onDone } = openScreen();
  act(() => {
    result.current.run('one');
    result.current.run('two');
  });
  expect(runs.map(({ name }) => name)).toEqual(['one']);
  expect(result.current.isBusy).toBe(true);

  for (const [index, failure] of [{ success: false, msg: 'refused' }, new Error('refused')].entries()) {
    await runs[index]?.end(failure);
    expect(result.current).toMatchObject({ isBusy: false, fault: 'refused' });
    act(() => result.current.run('again'));
    expect(result.current.fault).toBeUndefined();
  }
  expect(onDone).not.toHaveBeenCalled();
  await runs[2]?.end({ success: true, name: 'new' });
  expect(onDone.mock.calls).toEqual([[{ success: true, name: 'new' }]]);
  expect(result.current).toMatchObject({ isBusy: false, fault: undefined });
  expect(openDialogs()).toEqual([]);
});

test('a screen knows what a failed write may have left behind, until one succeeds', async () => {
  const { run, runs } = openScreen();
  const ends = [
    new Error('busy'),
    new Unanswered(),
    new Error('busy'),
    new HalfMade('half'),
    { success: true },
    new AlreadyTold(new Unanswered()),
  ];
  const expectedLeftovers = [undefined, 'unanswered', 'unanswered', 'halfMade', undefined, 'unanswered'];
  for (const [index, end] of ends.entries()) {
    run('one');
    await runs[index]?.end(end);
    expect(leftoverOf('form')).toBe(expectedLeftovers[index]);
  }
});

const waysToLeave = {
  closes: (screen: ReturnType<typeof openScreen>) => screen.unmount(),
  'is covered': () => {
    isFocused = false;
  },
};

test.each(Object.entries(waysToLeave))(
  'when the screen %s, onDone does not run and a failure is shown',
  async (_, leave) => {
    const screen = openScreen();
    screen.run('one');
    leave(screen);
    await screen.runs[0]?.end({ success: true });
    expect(screen.onDone).not.toHaveBeenCalled();

    isFocused = true;
    const failingScreen = openScreen();
    failingScreen.run('two');
    leave(failingScreen);
    await failingScreen.runs[0]?.end(new Error('no answer'));
    expect(openDialogs()).toMatchObject([{ kind: 'alert', title: 'Wi-Fi', message: 'no answer' }]);
  },
);

test('if the same fails at two devices, a message for each names it', async () => {
  const screens = ['Core switch', 'Floor 1 switch'].map((subtitle) => {
    jest.mocked(navigationRef.getCurrentOptions).mockReturnValueOnce({ title: 'VLANs', getSubtitle: () => subtitle });
    const screen = openScreen();
    screen.run('one');
    screen.unmount();
    return screen;
  });
  for (const { runs } of screens) await runs[0]?.end(new Error('no answer'));
  expect(openDialogs()).toMatchObject([
    { title: 'VLANs', message: 'Core switch: no answer' },
    { title: 'VLANs', message: 'Floor 1 switch: no answer' },
  ]);
});

test('onDone runs when the user returns to a covered screen, if the write changed something', async () => {
  const changingScreen = openScreen({ keys: ['events'] });
  const readingScreen = openScreen();
  for (const screen of [changingScreen, readingScreen]) screen.run('one');
  isFocused = false;
  for (const screen of [changingScreen, readingScreen]) await screen.runs[0]?.end({ success: true, name: 'new' });
  expect(changingScreen.onDone).not.toHaveBeenCalled();
  isFocused = true;
  comeBack();
  comeBack();
  expect(changingScreen.onDone.mock.calls).toEqual([[{ success: true, name: 'new' }]]);
  expect(readingScreen.onDone).not.toHaveBeenCalled();
});

test('onDone does not run when the user returns to a tab', async () => {
  navigatorType = 'tab';
  const { run, runs, onDone } = openScreen({ keys: ['clients'] });
  run('one');
  isFocused = false;
  await runs[0]?.end({ success: true });
  isFocused = true;
  comeBack();
  navigatorType = 'stack';
  expect(onDone).not.toHaveBeenCalled();
});

test('a screen that is opened again while its write runs finds it busy, and gets its result', async () => {
  const firstScreen = openScreen({ name: 'restart 7' });
  firstScreen.run('one');
  firstScreen.unmount();
  const reopenedScreen = openScreen({ name: 'restart 7' });
  const otherScreen = openScreen({ name: 'restart 8' });
  expect([reopenedScreen.result.current.isBusy, otherScreen.result.current.isBusy]).toEqual([true, false]);
  reopenedScreen.run('two');
  expect(reopenedScreen.runs).toEqual([]);
  await firstScreen.runs[0]?.end({ success: true, name: 'new' });
  expect(firstScreen.onDone).not.toHaveBeenCalled();
  expect(reopenedScreen.onDone.mock.calls).toEqual([[{ success: true, name: 'new' }]]);
  expect(reopenedScreen.result.current.isBusy).toBe(false);

  reopenedScreen.run('two');
  reopenedScreen.unmount();
  const lastScreen = openScreen({ name: 'restart 7' });
  await reopenedScreen.runs[0]?.end(new Error('no answer'));
  expect(lastScreen.result.current).toMatchObject({ isBusy: false, fault: 'no answer' });
  expect(openDialogs()).toEqual([]);
});

test('a dialog shows the failures of a screen that does not show them itself, unless the user is just reading the same', async () => {
  const screen = openScreen({ showsFault: false });
  const tip = overlays.show({ kind: 'toast', text: 'refused', position: 'center', duration: 3000 });
  screen.run('one');
  await screen.runs[0]?.end({ success: false, msg: 'refused' });
  expect(openDialogs()).toMatchObject([{ kind: 'toast' }]);
  tip.close();
  screen.run('one');
  await screen.runs[1]?.end({ success: false, msg: 'refused' });
  expect(openDialogs()).toMatchObject([{ message: 'refused' }]);
});

test('a question that the user cancelled shows no error', async () => {
  const { runs, onDone, run, result } = openScreen({ showsFault: false });
  run('one');
  await runs[0]?.end(new Canceled());
  expect([result.current.isBusy, onDone.mock.calls, openDialogs()]).toEqual([false, [], []]);
});

test('a user whom the cloud has signed out is asked to sign in, also after he has left the screen', async () => {
  const loginEnded = I18n.t('cloudCommon.sessionNotValid');
  store.dispatch(appActions.clearAccount());
  for (const isOpen of [true, false]) {
    const screen = openScreen({ showsFault: false });
    screen.run('one');
    if (!isOpen) screen.unmount();
    await screen.runs[0]?.end(new Error(loginEnded));
  }
  const buttons = [{}, { text: I18n.t('login.goLogin') }];
  expect(openDialogs()).toMatchObject([
    { message: loginEnded, buttons },
    { message: I18n.t('components.notFinished'), buttons },
  ]);
});

test('a screen that shows its failures also asks the user to sign in', async () => {
  const { runs, run, result } = openScreen();
  const buttons = [{}, { text: I18n.t('login.goLogin') }];
  const loginEnded = I18n.t('cloudCommon.sessionNotValid');
  run('one');
  store.dispatch(appActions.clearAccount());
  await runs[0]?.end(new Error(`Not added. ${loginEnded}`));
  expect(result.current.fault).toBe(`Not added. ${loginEnded}`);
  expect(openDialogs()).toMatchObject([{ message: loginEnded, buttons }]);
  signIn('second');
  comeBack();
  expect(result.current.fault).toBeUndefined();
});

test('a write is busy until the reads of its keys are renewed, also when its screen has closed', async () => {
  const reads = { ports: 0, clients: 0 };
  let answer = () => {};
  const readPorts = async () => {
    // The first read answers at once.
    if (++reads.ports > 1) await new Promise<void>((resolve) => (answer = resolve));
    return { success: true };
  };
  const readClients = async () => ({ success: true, times: ++reads.clients });
  const list = renderHook(() => [useRead(['lan', 7, 'ports'], readPorts), useRead(['clients', 7], readClients)], {
    wrapper: Screen,
  });
  await waitFor(() => expect(reads).toEqual({ ports: 1, clients: 1 }));

  const screen = openScreen({ keys: ['lan'] });
  screen.run('one');
  await screen.runs[0]?.end({ success: true });
  expect(reads).toEqual({ ports: 2, clients: 1 });
  expect(screen.result.current.isBusy).toBe(true);
  await act(async () => answer());
  expect(screen.result.current.isBusy).toBe(false);

  screen.run('two');
  screen.unmount();
  await screen.runs[1]?.end(new Error('no answer'));
  expect(reads).toEqual({ ports: 3, clients: 1 });
  answer();
  list.unmount();
});

test('a first read that began before the write is made again', async () => {
  let storedName = 'old';
  const answers: (() => void)[] = [];
  const read = async () => {
    const name = storedName;
    await new Promise<void>((resolve) => answers.push(resolve));
    return { success: true, name };
  };
  const list = renderHook(() => useRead(['lan'], read), { wrapper: Screen });
  await waitFor(() => expect(answers).toHaveLength(1));
  const screen = openScreen({ keys: ['lan'] });
  screen.run('one');
  storedName = 'new';
  await screen.runs[0]?.end({ success: true });
  await act(async () => {
    for (const answer of answers) answer();
  });
  await waitFor(() => expect(list.result.current.data?.name).toBe('new'));
  list.unmount();
});

test('the list behind a form is renewed before the form closes', async () => {
  let name = 'old';
  const list = renderHook(() => useRead(['lan'], async () => ({ name })), { wrapper: Screen });
  await waitFor(() => expect(list.result.current.data?.name).toBe('old'));
  isFocused = false;
  comeBack();
  isFocused = true;
  const { run, runs, onDone } = openScreen({ keys: ['lan'] });
  onDone.mockImplementation(() => expect(queryClient.getQueryData(['lan'])).toEqual({ name: 'new' }));
  run('one');
  name = 'new';
  await runs[0]?.end({ success: true });
  await waitFor(() => expect(onDone.mock.results).toMatchObject([{ type: 'return' }]));
  list.unmount();
});
