import { useLayoutEffect } from 'react';
import { Text } from 'react-native';
import { poll } from './helpers/poll';
import { lazyScreen } from './lazyScreen';

// The testing library runs effects at once; on a phone they run after the drawing.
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

test('a screen appears whose code arrives right after the first drawing', async () => {
  void Late.preload();
  const page = create(<Page />);
  const drawnText = await poll(
    async () => JSON.stringify(page.toJSON()),
    (text) => text.includes('here'),
    { every: 100, tries: 100 },
  );
  expect(drawnText).toBeDefined();
  page.unmount();
});
