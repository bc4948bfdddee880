import { NavigationContext } from '@react-navigation/native';
import { render } from '@testing-library/react-native';
import { commonDelay } from './helpers/time';
import { InFrontProvider, useIsInFront } from './inFront';

let isFocused = true;
const listeners = new Set<() => void>();
const navigation = {
  isFocused: () => isFocused,
  addListener: (_: string, listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
const show = (isOn: boolean) => {
  isFocused = isOn;
  for (const tell of listeners) tell();
};

const said: boolean[] = [];
function Part() {
  const isInFront = useIsInFront();
  if (said.at(-1) !== isInFront) said.push(isInFront);
  return null;
}

test('the parts of a screen learn that it was covered, however soon the user is back', async () => {
  render(
    <NavigationContext value={navigation as never}>
      <InFrontProvider>
        <Part />
      </InFrontProvider>
    </NavigationContext>,
  );
  // `act` would draw only once, at its end.
  const environment = globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean };
  environment.IS_REACT_ACT_ENVIRONMENT = false;
  show(false);
  await new Promise(setImmediate);
  show(true);
  await commonDelay(100);
  expect(said).toEqual([true, false, true]);
  show(false);
  await commonDelay(100);
  expect(said).toEqual([true, false, true, false]);
  show(true);
  await commonDelay(100);
  expect(said).toEqual([true, false, true, false, true]);
  environment.IS_REACT_ACT_ENVIRONMENT = true;
});
