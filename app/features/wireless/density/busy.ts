import type { Tone } from '#/components/theme';

/** From these shares of its time on, in percent, a channel has little room left, or none. */
export const LITTLE_ROOM = 50;
export const NO_ROOM = 80;

/** How busy a channel is, as a colour. */
export const busyTone = (percent: number): Extract<Tone, 'success' | 'warning' | 'danger'> =>
  percent > NO_ROOM ? 'danger' : percent > LITTLE_ROOM ? 'warning' : 'success';
