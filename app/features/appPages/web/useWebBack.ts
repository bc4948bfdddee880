import { useRef } from 'react';
import { back, useBackButton } from '#/core/navigation';

/** The header's arrow and the phone's back button first go back within the page. */
export const useWebBack = <V extends { newGoBack: () => void }>() => {
  const view = useRef<V>(null);
  const onBack = () => (view.current ? view.current.newGoBack() : back());
  useBackButton(onBack);
  return { view, onBack };
};
