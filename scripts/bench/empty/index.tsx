// The comparison for the start: an application with the same libraries and one empty screen.
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { FlashList } from '@shopify/flash-list';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import axios from 'axios';
import { registerRootComponent } from 'expo';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import Svg from 'react-native-svg';
import { Provider } from 'react-redux';
import { applyMiddleware, createStore } from 'redux';
import createSagaMiddleware from 'redux-saga';

const store = createStore(
  (state = { axios: typeof axios, list: typeof FlashList }) => state,
  applyMiddleware(createSagaMiddleware()),
);
const Stack = createNativeStackNavigator();
const Tabs = createBottomTabNavigator();

const Empty = () => (
  <>
    <Svg width={1} height={1} />
    <Text testID="first-screen">ready</Text>
  </>
);
const Home = () => (
  <Tabs.Navigator>
    <Tabs.Screen name="Empty" component={Empty} />
  </Tabs.Navigator>
);

registerRootComponent(() => (
  <Provider store={store}>
    <QueryClientProvider client={new QueryClient()}>
      <SafeAreaProvider>
        <NavigationContainer>
          <Stack.Navigator>
            <Stack.Screen name="Home" component={Home} />
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaProvider>
    </QueryClientProvider>
  </Provider>
));
