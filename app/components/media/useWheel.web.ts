import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';

/** Zooms with the mouse wheel and the touch pad. */
export const useWheel = (surface: RefObject<View | null>, onZoom: (factor: number, x: number, y: number) => void) => {
  const work = useRef(onZoom);
  work.current = onZoom;
  useEffect(() => {
    const element = surface.current as unknown as HTMLElement | null;
    const turn = (event: WheelEvent) => {
      event.preventDefault();
      const { left, top } = (element as HTMLElement).getBoundingClientRect();
      work.current(Math.exp(-event.deltaY / 400), event.clientX - left, event.clientY - top);
    };
    element?.addEventListener('wheel', turn, { passive: false });
    return () => element?.removeEventListener('wheel', turn);
  }, [surface]);
};
