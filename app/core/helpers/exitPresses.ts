let times = 0;

/** How often the back button has been pressed where there is nothing to go back to. The second press ends the application. */
export const getPressExitAppTimes = (): number => times;
export const setPressExitAppTimes = (count: number): void => {
  times = count;
};
