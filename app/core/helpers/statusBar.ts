import { StatusBar } from 'react-native';
import { platformName } from '#/platform/phone';

export const paintStatusBar = (style: 'dark-content' | 'light-content', color: string): void => {
  if (platformName === 'android') StatusBar.setBackgroundColor(color, true);
  StatusBar.setBarStyle(style, true);
};
