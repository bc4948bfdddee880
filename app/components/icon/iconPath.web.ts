import type { ComponentType } from 'react';
import type { PathProps } from 'react-native-svg';

/** The browser's own element. Pages have many icons, and with the library's element each takes longer to draw. */
export const IconPath = 'path' as unknown as ComponentType<PathProps>;
