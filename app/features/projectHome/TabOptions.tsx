import type { BottomTabBarButtonProps, BottomTabNavigationOptions } from '@react-navigation/bottom-tabs';
import {
  type ColorValue,
  Platform,
  StatusBar,
  StyleSheet,
  Text,
  type TextStyle,
  useWindowDimensions,
  View,
} from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { useInsets } from '#/components/screen/useInsets';
import { textWidth } from '#/components/textWidth';
import { hairline, lineOf, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { appUtil } from '#/core/helpers/appUtil';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { loginAuth } from '#/features/account';

type Params = {
  network?: { totalSwitch?: number; totalGateway?: number };
  isHiddenBadge?: boolean;
  isShowTabBar?: boolean;
  showRedDot?: boolean;
  refresh?: () => void;
};

/** What the navigator passes to a tab's options. */
export type TabProps = {
  route: { key: string; name: string; params?: object };
  navigation: { setParams: (params: object) => void };
};

type Tab = {
  tabBarLabel: string;
  tabBarIcon: (state: { focused: boolean; color?: ColorValue }) => React.ReactElement;
  headerTitle: string;
  headerTitleStyle: TextStyle;
  tabBarVisible: boolean;
  /** Runs beside the navigator's own change of tabs. */
  tabBarOnPress: () => void;
};

const onPress = ({ route, navigation }: TabProps) => {
  const { refresh } = (route.params ?? {}) as Params;
  if (route.name === 'Create' && typeof refresh === 'function') refresh();
  if (route.name === 'Discovery') navigation.setParams({ showRedDot: false });
  if (!Constant.isHomeApp()) return;
  if (route.name === 'Base' && !store.getState().app.nimboAuth) {
    trackEvent(eventRecords.evClickLogin, { source: '上网页面' });
    void loginAuth(navigation, 'HomeLogin', { isBase: true });
  }
  StatusBar.setBarStyle(route.name === 'Project' ? 'light-content' : 'dark-content', true);
};

/**
 * Returns the title, icon and badge of one tab, and what a press on it does besides opening the tab. While another tab
 * is in front, a network's tab shows its badge only if the network has switches or gateways.
 */
export const TabOptions = (
  label: string,
  glyph: string,
  focusedGlyph: string,
  color: string,
  focusedColor: string,
  headerTitle: string,
  tab: TabProps,
  badgeText = '',
): Tab => {
  const params = (tab.route.params ?? {}) as Params;
  const { network, isHiddenBadge = false, isShowTabBar = false, showRedDot = true } = params;
  const hasDevices = (network?.totalSwitch ?? 0) + (network?.totalGateway ?? 0) > 0;
  const hasBadge = badgeText !== '' && !isHiddenBadge;
  // On a network's page, the tabs appear once its data is there.
  const isNetworkPage = tab.route.name === 'InternetTab' || tab.route.name === 'InternetTabLocal';
  return {
    tabBarLabel: label,
    headerTitle,
    headerTitleStyle: styles.title,
    tabBarVisible: !isNetworkPage || isShowTabBar,
    tabBarIcon: ({ focused, color: tint }) => (
      <View>
        {focused ? (
          <Iconfont name={focusedGlyph} size={Constant.isHomeApp() ? 28 : 34} color={focusedColor || tint} />
        ) : (
          <Iconfont name={glyph} size={28} color={color} />
        )}
        {hasBadge && (focused || hasDevices) ? (
          <View style={styles.badge}>
            <Text style={styles.badgeText}>{badgeText}</Text>
          </View>
        ) : null}
        {/* The tab with articles ("neirong") has a red dot until the user opens it. */}
        {!focused && Constant.isVanloApp() && glyph.includes('neirong') && showRedDot ? (
          <View style={styles.dot} />
        ) : null}
      </View>
    ),
    tabBarOnPress: () => {
      try {
        onPress(tab);
      } catch (error) {
        console.log('tab press failed', error);
      }
    },
  };
};

/** The same in the navigator's own terms, for a tab's `options` and `listeners`. */
export const tabScreen = (tabOf: (tab: TabProps) => Tab) => ({
  options: (props: TabProps): BottomTabNavigationOptions => {
    const { tabBarVisible, tabBarOnPress: _, ...options } = tabOf(props);
    return { ...options, ...(tabBarVisible ? {} : { tabBarStyle: styles.hidden }) };
  },
  // Waits until the navigator has changed the tab, which restores the old parameters.
  listeners: (props: TabProps) => ({ tabPress: () => queueMicrotask(tabOf(props).tabBarOnPress) }),
});

const TabButton = ({ onPress, onLongPress, children, style, ...rest }: BottomTabBarButtonProps) => (
  <Press
    role={rest.role}
    aria-label={rest['aria-label']}
    aria-selected={rest['aria-selected']}
    testID={rest.testID}
    onPress={onPress}
    onLongPress={onLongPress}
    style={style}
  >
    {children}
  </Press>
);

type Look = { route: { key: string }; navigation: { getState: () => { index: number; routes: { key: string }[] } } };

/**
 * Returns a function that gives each tab and its page their look. The tabs are equally wide, unless a name needs more.
 */
export const useTabBarLook = (labels: string[]) => {
  const { bottom } = useInsets();
  const { width: window, fontScale } = useWindowDimensions();
  const width = usePageWidth();
  const isTight = labels.some((label) => textWidth(label) * fontScale > width / labels.length - 2);
  const isChosen = ({ route, navigation }: Look) => {
    const { index, routes } = navigation.getState();
    return routes[index]?.key === route.key;
  };
  return (tab: Look): BottomTabNavigationOptions => ({
    headerShown: false,
    tabBarLabelPosition: 'below-icon',
    // In a browser, the other tabs' pages aren't displayed, so that the Tab key doesn't reach them. The chosen tab's
    // page always is: it isn't drawn again when a screen above it closes. On phones all pages stay, because an iPhone
    // destroys what isn't displayed, such as a web page.
    sceneStyle: isChosen(tab) || Platform.OS !== 'web' ? styles.page : styles.hidden,
    // The second press on a button that has closed a screen doesn't change the tab.
    tabBarButton: TabButton,
    tabBarActiveTintColor: Colors.primary5,
    tabBarInactiveTintColor: Colors.text2,
    tabBarIconStyle: styles.icon,
    // The height depends on the language, which isn't known yet when `styles` is created.
    tabBarLabelStyle: [styles.label, { lineHeight: lineOf(16) }],
    tabBarItemStyle: isTight && styles.asWideAsItsName,
    tabBarStyle: [styles.bar, { height: 48 + lineOf(16) + bottom, paddingHorizontal: (window - width) / 2 }],
  });
};

const styles = StyleSheet.create({
  page: { backgroundColor: Colors.bg1 },
  bar: { ...hairline, backgroundColor: Colors.bg3, elevation: 0 },
  icon: { height: 34 },
  // Uses the whole width of its tab, also the margins.
  label: {
    fontFamily: 'System',
    fontSize: type.note.fontSize,
    marginHorizontal: -5,
    maxWidth: '120%',
  },
  asWideAsItsName: { flexBasis: 'auto' },
  title: { color: Colors.text3, textAlign: 'center', flex: 1, fontSize: appUtil.pxTodp(30), fontWeight: 'normal' },
  badge: {
    position: 'absolute',
    top: 2,
    right: 0,
    width: 12,
    height: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: Colors.danger5,
  },
  badgeText: { fontWeight: '400', fontSize: 8, lineHeight: 10, color: Colors.bg3 },
  dot: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 10,
    height: 10,
    borderRadius: 5,
    backgroundColor: Colors.danger5,
  },
  hidden: { display: 'none' },
});
