import { NavigationContext } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { type ComponentProps, type ReactElement, useState } from 'react';
import { Text, TextInput } from 'react-native';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { push } from '../kit/push.fixture';
import { Modal } from '../spare/Modal';
import { Portal } from '../spare/Portal';
import { Toast } from '../spare/Toast';
import { ask } from './ask';
import { askName } from './askName';
import { closeTop } from './closeTop';
import { alertOptions } from './Dialog';
import { ListPickerModal } from './ListPickerModal';
import { Loading } from './Loading';
import { ModalSheet } from './ModalSheet';
import { OverlayHost } from './OverlayHost';
import { PopUp } from './PopUp';

function Owner({ onAnswer }: { onAnswer: (...answer: unknown[]) => void }) {
  const [open, setOpen] = useState(true);
  return (
    <>
      <Text onPress={() => setOpen(true)}>again</Text>
      <ListPickerModal
        isOpen={open}
        initItem="b"
        dataList={['a', 'b', 'c']}
        onCloseModal={(...answer) => {
          onAnswer(...answer);
          setOpen(false);
        }}
      />
    </>
  );
}

const Broken = () => {
  throw new Error('its code did not come');
};

const show = (element?: ReactElement) => render(<OverlayHost>{element}</OverlayHost>);
const settle = () => act(() => jest.advanceTimersByTime(1000));

beforeAll(() => void jest.useFakeTimers());
afterEach(() =>
  act(() => {
    for (const { id } of overlays.list()) overlays.close(id);
  }),
);
afterAll(() => void jest.useRealTimers());

test('back closes the top overlay, cancels a question, and ignores toasts', () => {
  const refuse = jest.fn();
  show();
  act(() => {
    overlays.show({ kind: 'element', render: () => <Text>window</Text>, onBack: () => false });
    overlays.show({ kind: 'element', render: () => <Text>sheet</Text> });
    Modal.alert('Restart?', '', [{ text: 'No', onPress: refuse }, { text: 'Yes' }]);
    Toast.info('Saved', 0);
  });
  expect(refuse).not.toHaveBeenCalled();
  act(() => void expect(closeTop()).toBe(true));
  expect(refuse).toHaveBeenCalledTimes(1);
  expect(screen.getByText('sheet')).toBeTruthy();
  act(() => void expect(closeTop()).toBe(true));
  act(() => void expect(closeTop()).toBe(false));
  settle();
  expect(screen.queryByText('sheet')).toBeNull();
  expect(screen.getByText('window')).toBeTruthy();
  expect(screen.getByText('Saved')).toBeTruthy();
});

test('a message that is open isn’t shown again, a question is', () => {
  show();
  const say = (message: string) => ask({ message, buttons: [{ text: 'OK' }], cancelable: false });
  const keys = ['Join the Wi-Fi', 'Join the Wi-Fi', 'Come closer'].map(say);
  expect(keys[1]).toBe(keys[0]);
  for (const _ of [1, 2]) ask({ message: 'Restart?', buttons: [{ text: 'Restart', onPress: () => {} }] });
  expect(overlays.list()).toHaveLength(4);
  overlays.close(keys[0] ?? 0);
  expect(say('Join the Wi-Fi')).not.toBe(keys[0]);
});

test('a question waits until the user has closed the present one, and sheets don’t', () => {
  show();
  const visibleTexts = () => ['Saved', 'Hand over?', 'No code', 'sheet'].filter((text) => screen.queryByText(text));
  const yes = { text: 'Yes', onPress: () => {} };
  act(() => {
    ask({ message: 'Saved', buttons: [{ text: 'OK' }] });
    ask({ message: 'Hand over?', buttons: [{ text: 'No' }, yes] });
    ask({ message: 'No code', buttons: [{ text: 'No' }, yes], cancelable: false });
  });
  expect(visibleTexts()).toEqual(['Saved']);
  fireEvent.press(screen.getByText('OK'));
  settle();
  expect(visibleTexts()).toEqual(['Hand over?']);
  act(() => void overlays.show({ kind: 'element', render: () => <Text>sheet</Text> }));
  expect(visibleTexts()).toEqual(['Hand over?', 'sheet']);
  act(() => void closeTop());
  act(() => void closeTop());
  settle();
  expect(visibleTexts()).toEqual(['No code']);
});

test('a page that closes cancels its questions, also those that wait, but no general one', () => {
  const answers: string[] = [];
  const question = (message: string) => ({
    message,
    buttons: [{ text: 'No', style: 'cancel' as const, onPress: () => answers.push(message) }, { text: 'Yes' }],
  });
  ask({ message: 'Refused', buttons: [{ text: 'OK' }] });
  ask(question('Join?'));
  overlays.show({ kind: 'alert', isGeneral: true, ...question('Take over?') });
  overlays.show({ kind: 'password', title: '', answer: (password) => answers.push(`password ${password}`) });
  askName({ title: 'Name of the switch', name: 'Floor 1', check: () => '', onConfirm: () => {} });
  overlays.cancelQuestions();
  expect(overlays.list()).toMatchObject([{ entry: { message: 'Refused' } }, { entry: { message: 'Take over?' } }]);
  overlays.closeMessages();
  expect(answers).toEqual(['Join?', 'password undefined']);
  expect(overlays.shown()).toMatchObject([{ entry: { message: 'Take over?' } }]);
});

test('a page that closes also closes the question that follows a cancelled one', () => {
  const question = (message: string, later?: () => void) => ({
    message,
    buttons: [{ text: 'Later', onPress: later }, { text: 'Yes' }],
  });
  ask(question('Change the factory Wi-Fi?', () => void ask(question('Hand over?'))));
  overlays.cancelQuestions();
  expect(overlays.list()).toEqual([]);
});

test('a question that a sheet asks doesn’t wait for a message below the sheet', () => {
  show();
  const texts = ['No Internet', 'Delete?', 'Deleted'];
  const visibleTexts = () => texts.filter((text) => screen.queryByText(text));
  const say = (message: string) => act(() => void ask({ message, buttons: [{ text: `${message} OK` }] }));
  const close = (message: string) => {
    fireEvent.press(screen.getByText(`${message} OK`));
    settle();
  };
  say('No Internet');
  let sheet = 0;
  act(() => {
    sheet = overlays.show({ kind: 'element', render: () => <Text>sheet</Text> }).id;
  });
  say('Delete?');
  say('Deleted');
  expect(visibleTexts()).toEqual(['Delete?']);
  close('Delete?');
  expect(visibleTexts()).toEqual(['Deleted']);
  close('Deleted');
  act(() => overlays.close(sheet));
  settle();
  expect(visibleTexts()).toEqual(['No Internet']);
});

test('a repeated message is shown once, and for longer', () => {
  show();
  act(() => toast.show('Saved'));
  act(() => jest.advanceTimersByTime(1500));
  act(() => toast.show('Saved'));
  act(() => jest.advanceTimersByTime(1500));
  expect(screen.getAllByText('Saved')).toHaveLength(1);
  settle();
  settle();
  expect(screen.queryByText('Saved')).toBeNull();
});

test('a touch reaches a dialog as soon as it is open, and not while it closes', () => {
  const isTaken = (view: ReturnType<typeof screen.getByText> | null): boolean =>
    !!view && (!!view.props.onStartShouldSetResponderCapture?.(event) || isTaken(view.parent));
  const event = { nativeEvent: { touches: [] }, touchHistory: { numberActiveTouches: 1 } };
  show();
  act(() => void Modal.alert('', 'Sure?', [{ text: 'No' }, { text: 'Yes' }]));
  const yes = screen.getByText('Yes');
  expect(isTaken(yes)).toBe(false);
  fireEvent.press(yes);
  expect(isTaken(yes)).toBe(true);
});

test('a question that must be answered is not closed by back', () => {
  const confirm = jest.fn();
  show();
  act(() => void Modal.alert('', 'Sure?', [{ text: 'No' }, { text: 'Yes', onPress: confirm }], { cancelable: false }));
  act(() => void closeTop());
  fireEvent.press(screen.getByText('Yes'));
  expect(confirm).toHaveBeenCalledTimes(1);
  settle();
  expect(screen.queryByText('Sure?')).toBeNull();
});

test('a screen reader finds only the top overlay, and none that is closing', () => {
  const visibleTexts = (includeHiddenElements = false) =>
    ['sheet', 'Sure?'].filter((text) => screen.queryByText(text, { includeHiddenElements }));
  show(
    <ModalSheet isOpen>
      <Text>sheet</Text>
    </ModalSheet>,
  );
  expect(visibleTexts()).toEqual(['sheet']);
  act(() => void Modal.alert('', 'Sure?'));
  expect(visibleTexts()).toEqual(['Sure?']);
  act(() => void closeTop());
  expect([visibleTexts(), visibleTexts(true)]).toEqual([['sheet'], ['sheet', 'Sure?']]);
  settle();
  expect(visibleTexts(true)).toEqual(['sheet']);
});

test('a question appears above a blocking loading message, which stays after the answer', () => {
  const [onClosed, confirm] = [jest.fn(), jest.fn()];
  const visibleTexts = () => ['Saving', 'Password?'].filter((text) => screen.queryByText(text));
  show();
  let loadingKey = 0;
  act(() => {
    loadingKey = Toast.loading('Saving', 0, onClosed);
  });
  act(() => void Modal.prompt('Password?', '', confirm));
  expect(visibleTexts()).toEqual(['Password?']);
  fireEvent.press(screen.getByText('OK'));
  settle();
  expect([visibleTexts(), confirm.mock.calls.length, onClosed.mock.calls.length]).toEqual([['Saving'], 1, 0]);
  act(() => Portal.remove(loadingKey));
  settle();
  expect([visibleTexts(), onClosed.mock.calls.length]).toEqual([[], 1]);
});

test('an overlay can open a sheet', () => {
  show();
  const sheet = () => (
    <ModalSheet isOpen>
      <Text>sheet</Text>
    </ModalSheet>
  );
  act(() => void overlays.show({ kind: 'element', render: sheet }));
  expect(screen.getByText('sheet')).toBeTruthy();
});

test('a sheet is hidden while another screen covers its own, and keeps what was typed', () => {
  let isFocused = true;
  const listeners = new Set<() => void>();
  const addListener = (_: string, listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const navigation = { isFocused: () => isFocused, addListener } as never;
  const cover = (isCovered: boolean) =>
    act(() => {
      isFocused = !isCovered;
      for (const listener of listeners) listener();
    });
  show(
    <NavigationContext.Provider value={navigation}>
      <ModalSheet isOpen>
        <TextInput aria-label="note" />
      </ModalSheet>
    </NavigationContext.Provider>,
  );
  const noteField = () => screen.queryByLabelText('note');
  fireEvent.changeText(noteField(), 'Schools');
  const typedField = noteField();
  cover(true);
  settle();
  expect(noteField()).toBeNull();
  expect(closeTop()).toBe(false);
  cover(false);
  expect(noteField()).toBe(typedField);
});

test('a sheet reports once that it has closed, whatever closed it', () => {
  const onClosed = jest.fn();
  const onDismiss = jest.fn();
  const sheet = (isOpen: boolean) => (
    <OverlayHost>
      <ModalSheet isOpen={isOpen} onClosed={onClosed} onDismiss={onDismiss}>
        <Text>content</Text>
      </ModalSheet>
    </OverlayHost>
  );
  const { rerender } = render(sheet(false));
  expect(onClosed).not.toHaveBeenCalled();
  rerender(sheet(true));
  rerender(sheet(false));
  expect([onClosed, onDismiss].map((f) => f.mock.calls.length)).toEqual([1, 0]);
  rerender(sheet(true));
  act(() => void closeTop());
  rerender(sheet(false));
  expect([onClosed, onDismiss].map((f) => f.mock.calls.length)).toEqual([2, 1]);
  settle();
  expect(screen.queryByText('content')).toBeNull();
});

test('pulling a sheet down closes it once, unless that scrolls a list in it', () => {
  const onDismiss = jest.fn();
  show(
    <ModalSheet startOpen position="bottom" label="sheet" onDismiss={onDismiss}>
      <Text>row</Text>
    </ModalSheet>,
  );
  const pull = (scrollTop: number) => {
    const target = { parentElement: { scrollTop } };
    const sheet = screen.getByLabelText('sheet', { includeHiddenElements: true });
    push(sheet.props, { along: 'Y', places: [10, 60, 120], target });
  };
  pull(40);
  expect(onDismiss).not.toHaveBeenCalled();
  pull(0);
  pull(0);
  expect(onDismiss).toHaveBeenCalledTimes(1);
});

test('a list returns the confirmed choice, and none if it is closed in another way', () => {
  const onAnswer = jest.fn();
  show(<Owner onAnswer={onAnswer} />);
  fireEvent.press(screen.getByText('OK'));
  settle();
  fireEvent.press(screen.getByText('again'));
  fireEvent.press(screen.getByText('c'));
  fireEvent.press(screen.getByText('OK'));
  settle();
  fireEvent.press(screen.getByText('again'));
  act(() => void closeTop());
  expect(onAnswer.mock.calls).toEqual([
    [true, { selectChannel: 'b', scrollIndex: 1 }],
    [true, { selectChannel: 'c', scrollIndex: 2 }],
    [false, undefined],
  ]);
});

test('a list that lacks the present value marks nothing and needs a choice', () => {
  const onCloseModal = jest.fn();
  show(<ListPickerModal isOpen initItem="165" dataList={['auto', '36']} onCloseModal={onCloseModal} />);
  expect(screen.queryByRole('radio', { checked: true })).toBeNull();
  fireEvent.press(screen.getByText('OK'));
  expect(onCloseModal).not.toHaveBeenCalled();
  fireEvent.press(screen.getByText('36'));
  fireEvent.press(screen.getByText('OK'));
  expect(onCloseModal).toHaveBeenCalledWith(true, { selectChannel: '36', scrollIndex: 1 });
});

test('a list that is filled after it has opened still marks the present value', () => {
  const onCloseModal = jest.fn();
  const picker = (texts: string[]) => (
    <OverlayHost>
      <ListPickerModal isOpen initItem="b" dataList={texts} onCloseModal={onCloseModal} />
    </OverlayHost>
  );
  const { rerender } = render(picker([]));
  rerender(picker(['a', 'b']));
  fireEvent.press(screen.getByText('OK'));
  expect(onCloseModal).toHaveBeenCalledWith(true, { selectChannel: 'b', scrollIndex: 1 });
});

test('a prompt returns its text, typed or unchanged, and stays until its owner hides it', () => {
  const confirm = jest.fn();
  show(<PopUp visible isTextInput iptDefaultValue="Lobby" isSureCallBack={confirm} />);
  fireEvent.press(screen.getByText('OK'));
  fireEvent.changeText(screen.getByDisplayValue('Lobby'), 'Bar');
  fireEvent.press(screen.getByText('OK'));
  expect(confirm.mock.calls).toEqual([['Lobby'], ['Bar']]);
});

test('back cancels a prompt, or gives its only answer, but never sends what was typed', () => {
  const [confirm, cancel] = [jest.fn(), jest.fn()];
  const back = (prompt: Partial<ComponentProps<typeof PopUp>>) => {
    const { unmount } = show(<PopUp visible {...prompt} isSureCallBack={confirm} isCancelCallBack={cancel} />);
    act(() => void expect(closeTop()).toBe(true));
    unmount();
    return [confirm.mock.calls.length, cancel.mock.calls.length];
  };
  expect(back({ calcelText: 'Cancel' })).toEqual([0, 1]);
  expect(back({ showText: 'It is done.' })).toEqual([1, 1]);
  expect(back({ isTextInput: true })).toEqual([1, 1]);
});

test('in a prompt, back presses the cancel button and Enter the other one, in whatever order they are', () => {
  const [confirm, cancel] = [jest.fn(), jest.fn()];
  const buttons = [
    { text: 'Rename', onPress: confirm },
    { text: 'No', style: 'cancel' as const, onPress: cancel },
  ];
  show();
  act(() => void Modal.prompt('Name', '', buttons, 'default', 'Lobby'));
  act(() => void closeTop());
  expect([confirm.mock.calls, cancel.mock.calls]).toEqual([[], [['']]]);
  settle();
  act(() => void Modal.prompt('Name', '', buttons, 'default', 'Lobby'));
  fireEvent(screen.getByDisplayValue('Lobby'), 'submitEditing');
  expect([confirm.mock.calls, cancel.mock.calls]).toEqual([[['Lobby']], [['']]]);
});

test('the next question offers a refused name again, unless the user has cancelled', () => {
  show();
  const question = (id: string, name: string, offeredName: string) => {
    settle();
    act(() => askName({ id, title: 'Name', name, check: () => '', onConfirm: () => {} }));
    return screen.getByDisplayValue(offeredName);
  };
  const answerWith = (text: string) => fireEvent.press(screen.getByText(text));
  fireEvent.changeText(question('QK1', 'AP 1', 'AP 1'), 'Lobby');
  answerWith('OK');
  question('QK2', 'AP 1', 'AP 1');
  act(() => void closeTop());
  question('QK1', 'AP 1', 'Lobby');
  answerWith('OK');
  question('QK1', 'Bar', 'Bar');
  act(() => void closeTop());
  question('QK1', 'AP 1', 'Lobby');
  answerWith('Cancel');
  question('QK1', 'AP 1', 'AP 1');
});

test('there is one loading box, whose text changes', () => {
  show();
  act(() => Loading.show({ text: 'first' }));
  act(() => Loading.show({ text: 'second' }));
  act(() => Loading.show());
  expect(screen.queryByText('first')).toBeNull();
  expect(screen.getAllByText('second')).toHaveLength(1);
  act(Loading.hide);
  act(Loading.hide);
  settle();
  expect(screen.queryByText('second')).toBeNull();
  // The end of a login closes all overlays.
  act(() => Loading.show({ text: 'third' }));
  act(() => overlays.close(overlays.list().at(-1)?.id ?? 0));
  act(() => Loading.show({ text: 'fourth' }));
  expect(screen.getByText('fourth')).toBeTruthy();
});

test('an alert takes its arguments in three forms', () => {
  const [no, yes] = [{ text: 'no' }, { text: 'yes', onPress: () => {} }];
  expect(alertOptions('Done')).toMatchObject({ title: '', content: 'Done', showCancel: false });
  expect(alertOptions('Done', '', [])).toMatchObject({ title: '', content: 'Done', showCancel: false });
  expect(alertOptions('Done', [yes])).toMatchObject({ content: 'Done', confirmText: 'yes', showCancel: false });
  expect(alertOptions('Title', 'Text', [no, yes], { cancelable: true })).toEqual({
    title: 'Title',
    content: 'Text',
    showCancel: true,
    cancelText: 'no',
    onCancelPress: undefined,
    confirmText: 'yes',
    onConfirmPress: yes.onPress,
    closeOnClickOverlay: true,
  });
});

test('an overlay that fails is closed, while the application and the other overlays stay', () => {
  jest.spyOn(console, 'error').mockImplementation();
  jest.spyOn(console, 'log').mockImplementation();
  const onClosed = jest.fn();
  overlays.show({ kind: 'element', render: () => <Text>sheet</Text> });
  show(
    <>
      <Text>screen</Text>
      <ModalSheet isOpen onClosed={onClosed}>
        <Broken />
      </ModalSheet>
    </>,
  );
  expect(screen.getByText('screen', { includeHiddenElements: true })).toBeTruthy();
  expect(screen.getByText('sheet')).toBeTruthy();
  expect(overlays.list().map(({ entry }) => entry.kind)).toEqual(['element', 'toast']);
  // Its owner can open it again.
  expect(onClosed).toHaveBeenCalledTimes(1);
  jest.restoreAllMocks();
});

test('closing a message that can only be confirmed confirms it', () => {
  const confirm = jest.fn();
  show();
  act(() => void ask({ message: 'No code', cancelable: false, buttons: [{ text: 'OK', onPress: confirm }] }));
  act(() => void closeTop());
  expect(confirm).toHaveBeenCalledTimes(1);
  settle();
  expect(screen.queryByText('No code')).toBeNull();
});
