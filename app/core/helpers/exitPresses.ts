let times = 0;

/** Presses of the back button where there is nothing to go back to. The second one ends the application. */
export const getPressExitAppTimes = (): number => times;
export const setPressExitAppTimes = (count: number): void => {
  times = count;
};
