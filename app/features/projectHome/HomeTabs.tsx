import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import type { ComponentType, ReactNode } from 'react';
import { screenLayout } from '#/components/screen/ErrorBoundary';
import { Colors } from '#/core/constants/Colors';
import { lazyScreen } from '#/core/lazyScreen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { UserCenter } from '#/features/userCenter';
import { contentLabel } from './contentLabel';
import { HomePopUps } from './popups/HomePopUps';
import { projectTab } from './projectTab';
import type { TabRoutes } from './routes';
import { TabOptions, tabScreen, useTabBarLook } from './TabOptions';

type Tab<Name extends keyof TabRoutes = keyof TabRoutes> = {
  label: () => string;
  glyph: string;
  screen: (props: ScreenProps<Name>) => ReactNode;
};

const cloudTabs = () => import('./tabs/CloudTab');

const tabs: { [Name in keyof TabRoutes]: Tab<Name> } = {
  Project: {
    label: () => I18n.t('home.projects'),
    glyph: 'wangluoxiangmu',
    screen: projectTab,
  },
  Discovery: {
    label: contentLabel,
    glyph: 'neirong',
    screen: lazyScreen(async () => ({ default: (await cloudTabs()).DiscoveryTab })),
  },
  Create: {
    label: () => I18n.t('Search.product'),
    glyph: 'cart',
    screen: lazyScreen(async () => ({ default: (await cloudTabs()).ProductTab })),
  },
  Scheme: {
    label: () => I18n.t('makeSchemes.quotes'),
    glyph: 'file-document',
    screen: lazyScreen(async () => ({ default: (await cloudTabs()).SchemeTab })),
  },
  UserCenter: { label: () => I18n.t('home.me'), glyph: 'account-circle', screen: UserCenter },
};

const Tabs = createBottomTabNavigator();

const asTab = ({ label, glyph }: Pick<Tab, 'label' | 'glyph'>) =>
  tabScreen((tab) => TabOptions(label(), glyph, glyph, Colors.text3, Colors.primary5, label(), tab));

/** The installer's home. */
export default function HomeTabs() {
  const look = useTabBarLook(Object.values(tabs).map(({ label }) => label()));
  return (
    <>
      <Tabs.Navigator screenLayout={screenLayout} screenOptions={look}>
        {Object.entries(tabs).map(([name, tab]) => (
          <Tabs.Screen key={name} name={name} component={tab.screen as ComponentType} {...asTab(tab)} />
        ))}
      </Tabs.Navigator>
      <HomePopUps />
    </>
  );
}
