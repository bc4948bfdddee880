import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';

/** Runs the work for each pressed key while the surface has the focus; without a surface, always. */
export const useKeys = (work: Record<string, () => void>, surface?: RefObject<View | null>) => {
  const latest = useRef(work);
  latest.current = work;
  useEffect(() => {
    const target = surface ? (surface.current as unknown as HTMLElement) : document.body;
    const press = (event: KeyboardEvent) => {
      const act = event.ctrlKey || event.metaKey || event.altKey ? undefined : latest.current[event.key];
      if (!act) return;
      event.preventDefault();
      act();
    };
    target.addEventListener('keydown', press);
    return () => target.removeEventListener('keydown', press);
  }, [surface]);
};
