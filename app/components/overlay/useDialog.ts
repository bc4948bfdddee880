import { type RefObject, useContext, useEffect } from 'react';
import type { View } from 'react-native';
import { useDialogFocus } from './dialogFocus';
import { LayerContext } from './layer';

/** For what takes the whole attention: keyboard and screen reader stay in the box for as long as it is open. */
export const useDialog = (box: RefObject<View | null>) => {
  const { leaving, cover } = useContext(LayerContext);
  useDialogFocus(box);
  useEffect(() => (leaving ? undefined : cover()), [cover, leaving]);
};
