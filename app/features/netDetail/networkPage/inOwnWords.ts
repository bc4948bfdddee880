import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { OtherNetwork } from '#/model/onSite/ownNetwork';

const READ_ONLY_CODE = 5;

/**
 * Returns a function for `catch` that replaces the cloud's reason by the texts of these keys, unless the user lacks the
 * right or a login.
 */
export const inOwnWords =
  (...keys: string[]) =>
  (error: Error): never => {
    const isSignedOut = error.message === I18n.t('cloudCommon.sessionNotValid');
    if (isSignedOut || error instanceof Unanswered || error instanceof OtherNetwork) throw error;
    const isForbidden = error instanceof Refused && error.code === READ_ONLY_CODE;
    throw new Error((isForbidden ? ['common.noPrermission'] : keys).map((key) => I18n.t(key)).join('\n'));
  };
