import type { ComponentType } from 'react';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

const screens: Record<string, () => Promise<{ default: ComponentType }>> = {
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
};

const all = Object.fromEntries(Object.entries(screens).map(([name, load]) => [name, { screen: lazyScreen(load) }]));

/** The gallery's screens, the same in every edition and language. */
export const uiDemoRoutes: ModuleScreenMap = { default: { default: all }, intl: { default: all } };
