/** Lets time pass while the phone is too busy to run its timers, which have to be fake. */
export const beBusy = (ms: number) => {
  const now = performance.now.bind(performance);
  performance.now = () => now() + ms;
};
