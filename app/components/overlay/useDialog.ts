import { type RefObject, useContext, useEffect } from 'react';
import type { View } from 'react-native';
import { useDialogFocus } from './dialogFocus';
import { LayerContext } from './layer';

/** Keeps the keyboard's focus and the screen reader in a dialog while it is open. */
export const useDialog = (box: RefObject<View | null>) => {
  const { leaving, cover } = useContext(LayerContext);
  useDialogFocus(box);
  useEffect(() => (leaving ? undefined : cover()), [cover, leaving]);
};
