import type { ComponentType } from 'react';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

/** The same screens in every edition and language. */
const everywhere = (screens: Record<string, () => Promise<{ default: ComponentType }>>): ModuleScreenMap => {
  const all = Object.fromEntries(Object.entries(screens).map(([name, load]) => [name, { screen: lazyScreen(load) }]));
  return { default: { default: all }, intl: { default: all } };
};

/** The gallery's controls. */
export const uiDemoRoutes = everywhere({
  ActionSheetDemo: () => import('./ActionSheetDemo'),
  ActivityIndicatorDemo: () => import('./ActivityIndicatorDemo'),
  BadgeDemo: () => import('./BadgeDemo'),
  ButtonDemo: () => import('./ButtonDemo'),
  CheckboxDemo: () => import('./CheckboxDemo'),
  InputItemDemo: () => import('./InputItemDemo'),
  ModalDemo: () => import('./ModalDemo'),
  NoticeBarDemo: () => import('./NoticeBarDemo'),
  PopoverDemo: () => import('./PopoverDemo'),
  ProgressDemo: () => import('./ProgressDemo'),
  RadioDemo: () => import('./RadioDemo'),
  SliderDemo: () => import('./SliderDemo'),
  StepperDemo: () => import('./StepperDemo'),
  StepsDemo: () => import('./StepsDemo'),
  SwipeActionDemo: () => import('./SwipeActionDemo'),
  SwitchDemo: () => import('./SwitchDemo'),
  TextareaItemDemo: () => import('./TextareaItemDemo'),
  ToastDemo: () => import('./ToastDemo'),
});

/** Its charts, drawings, pictures and web pages. */
export const pageDemoRoutes = everywhere({
  ChartDemo: () => import('./ChartDemo'),
  WebChartDemo: () => import('./WebChartDemo'),
  MediaDemo: () => import('./MediaDemo'),
  WebPageDemo: () => import('./WebPageDemo'),
  TopologyDemo: () => import('./TopologyDemo'),
  TopologyMapDemo: () => import('./TopologyMapDemo'),
});
