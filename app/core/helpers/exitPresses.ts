let times = 0;

/** How often the back button has been pressed where nothing is left to go back to; the second press leaves. */
export const getPressExitAppTimes = (): number => times;
export const setPressExitAppTimes = (count: number): void => {
  times = count;
};
