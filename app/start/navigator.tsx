import { NavigationContainer, type NavigationState } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ComponentType, useEffect, useRef, useState } from 'react';
import { DefaultHeader } from '#/components/header/DefaultHeader';
import { screenLayout } from '#/components/screen/ErrorBoundary';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { afterDrawing } from '#/core/helpers/time';
import { navigate, navigationRef, type RouteName, toNav } from '#/core/navigation';
import { getModuleScreens, type ModuleScreenMap, type RouteSet } from '#/core/routes';
import { navChanged } from '#/core/store/slices';
import { store } from '#/core/store/store';
import { I18n, onLanguageChange } from '#/core/text/I18n';
import { projectHomeRoutes } from '#/features/projectHome/routes';
import { addBackListener } from '#/platform/phone';
import { handleHardwareBack } from './hardwareBack';
import { routeTables } from './routeTables';

const Stack = createNativeStackNavigator();

type NavAction = { type: string; payload?: object };

/** Hands every state of the navigator to the store, with the action that led to it. */
const useNavReport = () => {
  const cause = useRef<NavAction>(undefined);
  useEffect(
    () =>
      navigationRef.addListener('__unsafe_action__', ({ data }) => {
        if (!data.noop) cause.current = data.action as NavAction;
      }),
    [],
  );
  return (state = navigationRef.getRootState() as NavigationState | undefined) => {
    if (state) store.dispatch(navChanged(toNav(state), cause.current));
    cause.current = undefined;
  };
};

/** Returns the screens of the current edition and language. */
const screensOf = (tables: ModuleScreenMap[]): RouteSet =>
  Object.assign({}, ...tables.map((table) => getModuleScreens(table, Constant.APPTYPE, I18n.locale)));

// In development any screen can be opened from the console or a script: navigate('About').
if (__DEV__) Object.assign(globalThis, { navigate });

type Container = NonNullable<typeof navigationRef.current>;

/**
 * Android may draw a new window before it closes the old one: the old container must not clear the reference to the new
 * one.
 */
const keepReference = (container: Container | null) => {
  if (!container) return;
  navigationRef.current = container;
  return () => {
    if (navigationRef.current === container) navigationRef.current = null;
  };
};

/** Shows the application's screens, one on top of the other, beginning with `firstScreen`. */
export function AppContainer({ firstScreen }: { firstScreen: RouteName }) {
  const report = useNavReport();
  // Without a login, the first screen appears before the other areas' route tables are read. From home, a
  // message may open any screen at once.
  const isWithoutLogin = firstScreen === 'Introduction';
  const [screens, setScreens] = useState(() => screensOf(isWithoutLogin ? [projectHomeRoutes] : routeTables()));
  useEffect(() => {
    const collectAll = () => setScreens(screensOf(routeTables()));
    const endWaiting = isWithoutLogin ? afterDrawing(collectAll) : undefined;
    const endListening = onLanguageChange(collectAll);
    return () => {
      endWaiting?.();
      endListening();
    };
  }, [isWithoutLogin]);
  useEffect(() => {
    // The last listener is asked first, and on phones the container below has already added one.
    const listener = addBackListener(handleHardwareBack);
    return () => listener.remove();
  }, []);
  return (
    <NavigationContainer
      ref={keepReference}
      navigationInChildEnabled
      onReady={() => afterDrawing(report)}
      onStateChange={report}
    >
      <Stack.Navigator
        initialRouteName={firstScreen}
        screenLayout={screenLayout}
        screenOptions={{
          title: '',
          header: DefaultHeader,
          contentStyle: { backgroundColor: Colors.bg1 },
          // Otherwise any swipe to the right goes back on an iPhone, even one on a slider.
          fullScreenGestureEnabled: false,
        }}
      >
        {Object.entries(screens).map(([name, { screen, navigationOptions }]) => (
          <Stack.Screen key={name} name={name} component={screen as ComponentType} options={navigationOptions} />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}
