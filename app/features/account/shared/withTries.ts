const TRIES = 3;

/** Repeats a request at once if no answer comes. */
export const withTries = async <T>(ask: () => Promise<T>, left = TRIES): Promise<T> => {
  try {
    return await ask();
  } catch (error) {
    if (left <= 1) throw error;
    console.log('no answer, asked again', error);
    return withTries(ask, left - 1);
  }
};
