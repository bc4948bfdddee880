import type { NavigationState } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { navigationRef } from '#/core/navigation';
import { Button } from './Button';
import { beBusy } from './beBusy.fixture';
import { Press } from './Press';

const HOUR = 3600000;
const chosenTools: string[] = [];

/** "All tools" opens a sheet with "Reset" above it. */
function Page() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Press onPress={() => setOpen(true)}>
        <Text>All tools</Text>
      </Press>
      {isOpen ? (
        <Press onPress={() => chosenTools.push('Reset')}>
          <Text>Reset</Text>
        </Press>
      ) : null}
    </>
  );
}

beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

const openPage = () => {
  chosenTools.length = 0;
  render(<Page />);
  pass(5000);
};

const pressControl = (currentTarget: ReturnType<typeof screen.getByText>, event: object) =>
  fireEvent.press(currentTarget, { ...event, currentTarget });
const press = (name: string, event: object) => pressControl(screen.getByText(name), event);
/** A finger's press, which a slow phone handles `delay` later. */
const touchAt = (pageX: number, delay = 0) => ({
  nativeEvent: { timestamp: performance.now() - delay, pageX, pageY: 700 },
});
const touch = () => touchAt(300);
const touchElsewhere = () => touchAt(100);
const pressKey = () => ({ timeStamp: performance.now() });
const click = (detail: number) => () => ({ nativeEvent: { detail, pageX: 300, pageY: 700 } });
/** A phone tells no time for it, so the framework adds that of the phone's clock. */
const pressByScreenReader = () => ({ nativeEvent: {}, timeStamp: Date.now() });

test.each([
  ['a double press', touch, [150], touch, []],
  ['three quick presses', touch, [150, 150], touch, []],
  ['an impatient second press, once the sheet has slid up', touch, [430], touch, []],
  ['a press elsewhere on the sheet', touch, [300], touchElsewhere, ['Reset']],
  ['a press at the same place, after a look at the sheet', touch, [550], touch, ['Reset']],
  ['a key pressed after a look at the sheet', pressKey, [430], pressKey, ['Reset']],
  ['a finger after a key', pressKey, [300], touch, ['Reset']],
  ['a double press in a browser', click(1), [150], click(2), []],
  ['two presses by a script in a browser', click(1), [0], click(1), ['Reset']],
  ['a later press by a screen reader', pressByScreenReader, [550], pressByScreenReader, ['Reset']],
  ['a screen reader after a finger', touch, [300], pressByScreenReader, ['Reset']],
])('%s', (_, first, pauses, next, expectedTools) => {
  openPage();
  press('All tools', first());
  for (const pauseMs of pauses) {
    pass(pauseMs);
    press('Reset', next());
  }
  expect(chosenTools).toEqual(expectedTools);
});

test('a slow phone still shows a row whose page is open, and a double press opens one page', () => {
  const state = jest.spyOn(navigationRef, 'getRootState');
  const open = () => {
    chosenTools.push('page');
    const routes = chosenTools.map((name, index) => ({ key: `${name} ${index}`, name }));
    state.mockReturnValue({ index: routes.length - 1, routes } as unknown as NavigationState);
  };
  chosenTools.length = 0;
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  render(<Press aria-label="row" onPress={open} />);
  for (const pauseMs of [5000, 200]) {
    pass(pauseMs);
    pressControl(screen.getByLabelText('row'), touch());
  }
  expect(chosenTools).toEqual(['page']);
  jest.restoreAllMocks();
});

test.each([
  [300, ['upper page']],
  [480, ['upper page', 'lower page']],
])('on a slow phone, a second press on “Back” comes %s ms after the first', (pauseMs, expectedPages) => {
  const closedPages: string[] = [];
  const stateWith = (key: string) => ({ index: 0, routes: [{ key, name: '' }] }) as unknown as NavigationState;
  const state = jest.spyOn(navigationRef, 'getRootState').mockReturnValue(stateWith('upper page'));
  const close = (page: string) => () => {
    closedPages.push(page);
    state.mockReturnValue(stateWith('lower page'));
  };
  const backButtons = ['upper page', 'lower page'].map((page) => (
    <Press key={page} aria-label={page} onPress={close(page)} />
  ));
  render(<View>{backButtons}</View>);
  pass(5000);
  pressControl(screen.getByLabelText('upper page'), touch());
  beBusy(200);
  pass(pauseMs - 200);
  pressControl(screen.getByLabelText('lower page'), touch());
  expect(closedPages).toEqual(expectedPages);
  state.mockRestore();
});

// For the application, a phone that has slept is one whose clock was set forward: what dates presses stops meanwhile.
const clockChanges = [-HOUR, -3000, 3000, HOUR];
const moments = ['before the press', 'before its answer', 'after its answer'];

test.each(clockChanges.flatMap((changeMs) => moments.map((moment) => [changeMs, moment] as const)))(
  'the phone’s clock is set by %s ms %s',
  (changeMs, changedAt) => {
    const reach = (moment: string) => moment === changedAt && jest.setSystemTime(Date.now() + changeMs);
    const pressTwice = (pauseMs: number) => {
      openPage();
      press('All tools', touch());
      pass(1000);
      reach('before the press');
      openPage();
      press('All tools', touch());
      reach('before its answer');
      pass(100);
      reach('after its answer');
      pass(pauseMs - 100);
      press('Reset', touch());
      return [...chosenTools];
    };
    expect([pressTwice(600), pressTwice(150)]).toEqual([['Reset'], []]);
  },
);

test.each([
  ['the first press', 600, 0],
  ['both presses', 600, 500],
])('a slow phone handles %s of a double press late', (_, firstDelay, secondDelay) => {
  openPage();
  press('All tools', touchAt(300, firstDelay));
  pass(100 + secondDelay);
  press('Reset', touchAt(300, secondDelay));
  expect(chosenTools).toEqual([]);
});

/** The button measures for some seconds, and is the same as before then. */
function Measurement({ name, time }: { name: string; time: number }) {
  const [isMeasuring, setMeasuring] = useState(false);
  const measure = () => {
    chosenTools.push(name);
    setMeasuring(true);
    setTimeout(() => setMeasuring(false), time);
  };
  return <Button onPress={measure}>{isMeasuring ? 'Measuring…' : name}</Button>;
}

test('a button counts as soon as its work is done', () => {
  openPage();
  render(<Measurement name="Measure" time={2000} />);
  pass(1000);
  press('Measure', touch());
  pass(2050);
  press('Measure', touch());
  expect(chosenTools).toEqual(['Measure', 'Measure']);
});

/** Each press removes the first entry; the next one takes its place. */
function Entries() {
  const [names, setNames] = useState(['first', 'second', 'third']);
  const remove = (name: string) => {
    chosenTools.push(name);
    setNames(names.filter((otherName) => otherName !== name));
  };
  return names.map((name) => <Press key={name} aria-label={name} onPress={() => remove(name)} />);
}

test.each([
  ['at the same place', touch, 200, ['first']],
  ['at the same place, later', touch, 450, ['first', 'second']],
  ['at its neighbour', touchElsewhere, 200, ['first', 'second']],
  ['by a key', pressKey, 200, ['first', 'second']],
])('a second press %s hits what has moved there', (_, next, pauseMs, expectedNames) => {
  chosenTools.length = 0;
  render(<Entries />);
  pass(5000);
  pressControl(screen.getByLabelText('first'), touch());
  pass(pauseMs);
  pressControl(screen.getByLabelText('second'), next());
  expect(chosenTools).toEqual(expectedNames);
});

test('each of several quick presses on one control counts', () => {
  chosenTools.length = 0;
  render(<Press aria-label="Monday 8:00" onPress={() => chosenTools.push('8:00')} />);
  for (let count = 0; count < 6; count++) {
    pass(200);
    pressControl(screen.getByLabelText('Monday 8:00'), touch());
  }
  expect(chosenTools).toHaveLength(6);
});

function Adding() {
  const [count, setCount] = useState(0);
  const label = `Add ${count}`;
  return (
    <>
      <Press aria-label="tick" onPress={() => setCount(count + 1)} />
      <Button onPress={() => chosenTools.push(label)}>{label}</Button>
    </>
  );
}

test('a button whose number has changed is still the same', () => {
  chosenTools.length = 0;
  render(<Adding />);
  pass(5000);
  pressControl(screen.getByLabelText('tick'), touchElsewhere());
  pass(100);
  press('Add 1', touch());
  expect(chosenTools).toEqual(['Add 1']);
});

test.each([true, false])('a press counts while the phone is busy after its answer, timers first: %s', (runsTimers) => {
  openPage();
  press('All tools', touch());
  // Only the frame is drawn.
  act(() => jest.advanceTimersToNextTimer());
  beBusy(1000);
  if (runsTimers) act(() => jest.runOnlyPendingTimers());
  press('Reset', touchAt(100, 400));
  expect(chosenTools).toEqual(['Reset']);
});
