import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { type ComponentType, useEffect } from 'react';
import { screenLayout } from '#/components/screen/ErrorBoundary';
import { Colors } from '#/core/constants/Colors';
import { lazyScreen } from '#/core/lazyScreen';
import { I18n } from '#/core/text/I18n';
import { setBadge, setGlobleInitFinish } from '#/features/notices';
import { TabOptions, tabScreen, useTabBarLook } from '#/features/projectHome';
import { networkStore } from '#/model/store/networkStore';
import { projectTab } from './projectTab';

const tabs = {
  Project: { label: 'homeTab.home', glyph: 'home-outline', inFront: 'home', screen: projectTab },
  Scene: {
    label: 'homeTab.scene',
    glyph: 'view-grid-outline',
    inFront: 'view-grid',
    screen: lazyScreen(() => import('../scene/Scene')),
  },
  Base: {
    label: 'homeTab.base',
    glyph: 'router-wireless',
    inFront: 'router-wireless',
    screen: lazyScreen(() => import('../base/Base')),
  },
  Services: {
    label: 'homeTab.service',
    glyph: 'toolbox-outline',
    inFront: 'toolbox',
    screen: lazyScreen(() => import('../services/Services')),
  },
} satisfies Record<string, object>;

const Tabs = createBottomTabNavigator();

const tabOptionsOf = ({ label, glyph, inFront }: (typeof tabs)[keyof typeof tabs]) =>
  tabScreen((tab) => TabOptions(I18n.t(label), glyph, inFront, Colors.text3, Colors.primary5, I18n.t(label), tab));

/** The tabs of the home owners' editions. */
export default function HomeTabs() {
  const look = useTabBarLook(Object.values(tabs).map(({ label }) => I18n.t(label)));
  useEffect(() => networkStore.addListener('change', () => setBadge(0)).remove, []);
  useEffect(setGlobleInitFinish, []);
  return (
    <Tabs.Navigator screenLayout={screenLayout} screenOptions={look}>
      {Object.entries(tabs).map(([name, tab]) => (
        <Tabs.Screen key={name} name={name} component={tab.screen as ComponentType} {...tabOptionsOf(tab)} />
      ))}
    </Tabs.Navigator>
  );
}
