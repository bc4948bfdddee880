import { useLayoutEffect } from 'react';
import { Text } from 'react-native';
import { lazyScreen } from './lazyScreen';

// The library for tests runs effects at once; on a phone they follow the drawing.
const { create } = require('react-test-renderer');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });

const Here = () => <Text>here</Text>;
let arrive = () => {};
const code = new Promise<{ default: typeof Here }>((resolve) => {
  arrive = () => resolve({ default: Here });
});
const Late = lazyScreen(() => code);

function Page() {
  useLayoutEffect(() => arrive(), []);
  return <Late />;
}

test('a screen shows whose code comes right after it was first drawn without', async () => {
  void Late.preload();
  const page = create(<Page />);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(JSON.stringify(page.toJSON())).toContain('here');
  page.unmount();
});
