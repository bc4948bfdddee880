import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { type ReactNode, useState } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { HalfMade, Unanswered } from '#/core/changes/ensureSuccess';
import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { useUnlessEdited } from './useUnlessEdited';
import { leftoverOf, useWrite } from './useWrite';

type Reply = { success: boolean; msg?: string; name?: string };

let isFocused = true;
const focusing = new Set<() => void>();
const addListener = (_: string, listener: () => void) => {
  focusing.add(listener);
  return () => focusing.delete(listener);
};
const comeBack = () =>
  act(() => {
    for (const listener of focusing) listener();
  });
let navigator = 'stack';
const navigation = { isFocused: () => isFocused, addListener, getState: () => ({ type: navigator }) };
const Screen = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={navigation as never}>
    <NavigationRouteContext value={{ key: 'form', name: 'Form' }}>
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    </NavigationRouteContext>
  </NavigationContext>
);

const signIn = (key: string) => store.dispatch(appActions.setNimboAuth({ account: 'a', userFlag: 'u', key }));
const told = () => overlays.list().map(({ entry }) => entry);

beforeAll(() => {
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  jest.spyOn(navigationRef, 'getCurrentOptions').mockReturnValue({ title: 'Wi-Fi' });
});
beforeEach(() => {
  isFocused = true;
  signIn('first');
  for (const { id } of overlays.list()) overlays.close(id);
});
afterEach(() => queryClient.clear());

/** A screen with a write that ends when the test calls `end`. */
const open = ({ keys = [] as string[], showsFault = true, name = undefined as string | undefined } = {}) => {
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
  const { runs, result, onDone } = open();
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
  expect(told()).toEqual([]);
});

test('a screen knows what a failed write may have left behind, until one succeeds', async () => {
  const { run, runs } = open();
  const ends = [new Error('busy'), new Unanswered(), new Error('busy'), new HalfMade('half'), { success: true }];
  const left = [undefined, 'unanswered', 'unanswered', 'halfMade', undefined];
  for (const [index, end] of ends.entries()) {
    run('one');
    await runs[index]?.end(end);
    expect(leftoverOf('form')).toBe(left[index]);
  }
});

const leave = {
  closes: (screen: ReturnType<typeof open>) => screen.unmount(),
  'is covered': () => {
    isFocused = false;
  },
};

test.each(Object.entries(leave))('when the screen %s, onDone does not run and a failure is shown', async (_, go) => {
  const screen = open();
  screen.run('one');
  go(screen);
  await screen.runs[0]?.end({ success: true });
  expect(screen.onDone).not.toHaveBeenCalled();

  isFocused = true;
  const failing = open();
  failing.run('two');
  go(failing);
  await failing.runs[0]?.end(new Error('no answer'));
  expect(told()).toMatchObject([{ kind: 'alert', title: 'Wi-Fi', message: 'no answer' }]);
});

test('onDone runs when the user returns to a covered screen, if the write changed something', async () => {
  const changing = open({ keys: ['events'] });
  const opening = open();
  for (const screen of [changing, opening]) screen.run('one');
  isFocused = false;
  for (const screen of [changing, opening]) await screen.runs[0]?.end({ success: true, name: 'new' });
  expect(changing.onDone).not.toHaveBeenCalled();
  isFocused = true;
  comeBack();
  comeBack();
  expect(changing.onDone.mock.calls).toEqual([[{ success: true, name: 'new' }]]);
  expect(opening.onDone).not.toHaveBeenCalled();
});

test('a form that was edited after the press stays open, also behind another screen', async () => {
  const leave = jest.fn();
  let end = () => {};
  const work = () => new Promise<void>((resolve) => (end = resolve));
  const form = ({ name }: { name: string }) => useWrite(work, ['wifi'], useUnlessEdited(leave, name));
  const { result, rerender } = renderHook(form, { wrapper: Screen, initialProps: { name: 'Bar' } });
  act(() => result.current.run());
  rerender({ name: 'Barn' });
  isFocused = false;
  await act(async () => end());
  isFocused = true;
  comeBack();
  expect(leave).not.toHaveBeenCalled();
});

test('onDone does not run when the user returns to a tab', async () => {
  navigator = 'tab';
  const { run, runs, onDone } = open({ keys: ['clients'] });
  run('one');
  isFocused = false;
  await runs[0]?.end({ success: true });
  isFocused = true;
  comeBack();
  navigator = 'stack';
  expect(onDone).not.toHaveBeenCalled();
});

test('a screen that is opened again while its write runs finds it busy, and gets its result', async () => {
  const first = open({ name: 'restart 7' });
  first.run('one');
  first.unmount();
  const again = open({ name: 'restart 7' });
  const other = open({ name: 'restart 8' });
  expect([again.result.current.isBusy, other.result.current.isBusy]).toEqual([true, false]);
  again.run('two');
  expect(again.runs).toEqual([]);
  await first.runs[0]?.end({ success: true, name: 'new' });
  expect(first.onDone).not.toHaveBeenCalled();
  expect(again.onDone.mock.calls).toEqual([[{ success: true, name: 'new' }]]);
  expect(again.result.current.isBusy).toBe(false);

  again.run('two');
  again.unmount();
  const last = open({ name: 'restart 7' });
  await again.runs[0]?.end(new Error('no answer'));
  expect(last.result.current).toMatchObject({ isBusy: false, fault: 'no answer' });
  expect(told()).toEqual([]);
});

test('a dialog shows the failures of a screen that does not show them itself', async () => {
  const screen = open({ showsFault: false });
  screen.run('one');
  await screen.runs[0]?.end({ success: false, msg: 'refused' });
  expect(told()).toMatchObject([{ message: 'refused' }]);
});

test('a question that the user cancelled shows no error', async () => {
  const { runs, onDone, run, result } = open({ showsFault: false });
  run('one');
  await runs[0]?.end(new Canceled());
  expect([result.current.isBusy, onDone.mock.calls, told()]).toEqual([false, [], []]);
});

test('another user who has signed in meanwhile sees no error', async () => {
  const screen = open();
  screen.run('one');
  screen.unmount();
  signIn('second');
  await screen.runs[0]?.end(new Error('no answer'));
  expect(told()).toEqual([]);
});

test('a user whom the cloud has signed out is asked to sign in, also at the next press', async () => {
  const { runs, run } = open({ showsFault: false });
  const ended = I18n.t('cloudCommon.sessionNotValid');
  for (const [index, fault] of ['not saved', ended, 'no answer'].entries()) {
    run(fault);
    store.dispatch(appActions.clearAccount());
    await runs[index]?.end(new Error(fault));
  }
  const signIn = { text: I18n.t('login.goLogin') };
  expect(told()).toMatchObject([
    { message: 'not saved', buttons: [{}, signIn] },
    { message: ended, buttons: [{}, signIn] },
    { message: 'no answer', buttons: [{ text: I18n.t('common.confirm') }] },
  ]);
});

test('a user who has left the screen is also asked to sign in, unless he signed out himself', async () => {
  const ended = I18n.t('cloudCommon.sessionNotValid');
  for (const fault of ['not saved', ended]) {
    for (const isSigningOut of [true, false]) {
      signIn('first');
      const screen = open();
      screen.run('one');
      screen.unmount();
      store.dispatch(appActions.clearAccount(isSigningOut));
      await screen.runs[0]?.end(new Error(fault));
    }
  }
  const buttons = [{}, { text: I18n.t('login.goLogin') }];
  expect(told()).toMatchObject([
    { message: 'not saved', buttons },
    { message: I18n.t('components.notFinished'), buttons },
  ]);
});

test('a screen that shows its failures also asks the user to sign in', async () => {
  const { runs, run, result } = open();
  run('one');
  store.dispatch(appActions.clearAccount());
  await runs[0]?.end(new Error('not saved'));
  expect(result.current.fault).toBe('not saved');
  const buttons = [{}, { text: I18n.t('login.goLogin') }];
  const ended = I18n.t('cloudCommon.sessionNotValid');
  expect(told()).toMatchObject([{ message: ended, buttons }]);

  run('two');
  await runs[1]?.end(new Error(`Not added. ${ended}`));
  expect(result.current.fault).toBe(`Not added. ${ended}`);
  expect(told()).toMatchObject([{}, { message: ended, buttons }]);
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

  const screen = open({ keys: ['lan'] });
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
  let held = 'old';
  const answers: (() => void)[] = [];
  const read = async () => {
    const name = held;
    await new Promise<void>((resolve) => answers.push(resolve));
    return { success: true, name };
  };
  const list = renderHook(() => useRead(['lan'], read), { wrapper: Screen });
  await waitFor(() => expect(answers).toHaveLength(1));
  const screen = open({ keys: ['lan'] });
  screen.run('one');
  held = 'new';
  await screen.runs[0]?.end({ success: true });
  await act(async () => {
    for (const answer of answers) answer();
  });
  await waitFor(() => expect(list.result.current.data?.name).toBe('new'));
  list.unmount();
});
