let step = 1;

/** The step of the preparation that the user has come to; it begins anew with the application. */
export const getPreStep = () => step;

export const setPreStep = (next: number) => {
  step = next;
};
