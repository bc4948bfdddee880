import { Unanswered } from './ensureSuccess';

/** What a form notes of its earlier saves, as long as it is open. */
export type EarlierSave = {
  /** The last save got no answer: what it has sent may have arrived. */
  isUnanswered?: boolean;
};

/** Notes in `earlierSave` whether the form's save or deletion got an answer. */
export const noteIfAnswered = async <T>(earlierSave: EarlierSave, work: Promise<T>): Promise<T> => {
  try {
    const result = await work;
    earlierSave.isUnanswered = false;
    return result;
  } catch (error) {
    earlierSave.isUnanswered ||= error instanceof Unanswered;
    throw error;
  }
};
