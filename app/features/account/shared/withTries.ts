const TRIES = 3;

/** Asks again at once while no answer comes. */
export const withTries = async <T>(ask: () => Promise<T>, left = TRIES): Promise<T> => {
  try {
    return await ask();
  } catch (error) {
    if (left <= 1) throw error;
    console.log('no answer, asked again', error);
    return withTries(ask, left - 1);
  }
};
