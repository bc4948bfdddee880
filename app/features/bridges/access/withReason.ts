import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';

/** What has failed, and why. */
export const withReason = (key: string, error: unknown) => sentences(I18n.t(key), reasonOf(error));

/** For `catch`: throws both. Passes `Canceled` and `Unanswered` on. */
export const failsWith = (key: string) => (error: unknown) => {
  throw error instanceof Canceled || error instanceof Unanswered ? error : new Error(withReason(key, error));
};
