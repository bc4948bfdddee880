import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';

/**
 * Puts the text `key`, which says what failed, before the reason. Leaves `Unanswered` as it is: it may have been done.
 */
export const failsWith = async <T>(key: string, work: Promise<T>): Promise<T> => {
  try {
    return await work;
  } catch (error) {
    if (error instanceof Unanswered) throw error;
    throw new Error(sentences(I18n.t(key), (error as Error).message));
  }
};
