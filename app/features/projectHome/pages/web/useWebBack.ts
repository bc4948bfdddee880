import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { back } from '#/core/navigation';

/** The header's arrow and the phone's back button step back within the page first. */
export const useWebBack = <V extends { newGoBack: () => void }>() => {
  const navigation = useNavigation();
  const view = useRef<V>(null);
  const onBack = useCallback(() => (view.current ? view.current.newGoBack() : back()), []);
  useEffect(() => navigation.setParams({ gobackCallBack: onBack } as never), [navigation, onBack]);
  return { view, onBack };
};
