let step = 1;

/** The user's step in the preparation. It is lost when the application closes. */
export const getPreStep = () => step;

export const setPreStep = (newStep: number) => {
  step = newStep;
};
