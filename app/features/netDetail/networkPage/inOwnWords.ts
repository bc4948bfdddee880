import { Refused, Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { OtherNetwork } from '#/model/onSite/ownNetwork';

const READ_ONLY_CODE = 5;

/** For `catch`: replaces the cloud's reason by the page's own text, unless the user lacks the right or a login. */
export const inOwnWords =
  (...keys: string[]) =>
  (error: Error): never => {
    const isSignedOut = error.message === I18n.t('cloudCommon.sessionNotValid');
    if (isSignedOut || error instanceof Unanswered || error instanceof OtherNetwork) throw error;
    const isNoRight = error instanceof Refused && error.code === READ_ONLY_CODE;
    throw new Error((isNoRight ? ['common.noPrermission'] : keys).map((key) => I18n.t(key)).join('\n'));
  };
