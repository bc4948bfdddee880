const TRIES = 3;

/** Sends a request, and again at once if no answer comes, `TRIES` times at most. */
export const retryUnanswered = async <T>(request: () => Promise<T>, triesLeft = TRIES): Promise<T> => {
  try {
    return await request();
  } catch (error) {
    if (triesLeft <= 1) throw error;
    console.log('no answer, asked again', error);
    return retryUnanswered(request, triesLeft - 1);
  }
};
