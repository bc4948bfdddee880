import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { Text } from 'react-native';
import { poll } from '#/core/helpers/poll';
import { navigationRef } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { screenLayout } from './ErrorBoundary';

// The testing library draws everything at once; a phone draws the header first.
const { create } = require('react-test-renderer');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });

const Stack = createNativeStackNavigator();
let drawn = () => '';

/** What was on the screen when a page was first drawn. */
const before: Record<string, string> = {};
const pageWith = (text: string) => () => {
  before[text] ??= drawn();
  return <Text>{text}</Text>;
};

test('a page shows that it is coming until it is drawn, but the first one comes as a whole', async () => {
  const app = create(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator screenLayout={screenLayout}>
        <Stack.Screen name="Start" component={pageWith('Projects')} />
        <Stack.Screen name="Page" component={pageWith('Harbor View')} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  drawn = () => JSON.stringify(app.toJSON());
  const waitFor = (text: string) => poll(async () => drawn().includes(text), Boolean, { every: 50, tries: 200 });
  await waitFor('Projects');
  await poll(async () => navigationRef.isReady(), Boolean, { every: 50, tries: 200 });
  navigationRef.navigate('Page');
  await waitFor('Harbor View');
  expect(before.Projects).not.toContain(I18n.t('Common.loading'));
  expect(before['Harbor View']).toContain(I18n.t('Common.loading'));
  expect(drawn()).not.toContain(I18n.t('Common.loading'));
  app.unmount();
});
