import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { Text } from 'react-native';
import { poll } from '#/core/helpers/poll';
import { I18n } from '#/core/text/I18n';
import { screenLayout } from './ErrorBoundary';

// The testing library draws everything at once; a phone draws the header first.
const { create } = require('react-test-renderer');
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });

const Stack = createNativeStackNavigator();
const drawn = { now: () => '', beforePage: '' };

const Page = () => {
  drawn.beforePage ||= drawn.now();
  return <Text>Harbor View</Text>;
};

test('a page shows that it is coming until it is drawn', async () => {
  const app = create(
    <NavigationContainer>
      <Stack.Navigator screenLayout={screenLayout}>
        <Stack.Screen name="Page" component={Page} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  drawn.now = () => JSON.stringify(app.toJSON());
  const isPageDrawn = (text: string) => text.includes('Harbor View');
  const page = await poll(async () => drawn.now(), isPageDrawn, { every: 50, tries: 200 });
  expect(drawn.beforePage).toContain(I18n.t('Common.loading'));
  expect(page).not.toContain(I18n.t('Common.loading'));
  app.unmount();
});
