import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';

/** Who has come to add the router that his family uses already is better invited than told to reset it. */
export const FamilyRouter = () => (
  <Notice tone="primary" text={I18n.t('createNet.familyRouter', { share: I18n.t('netShare.shareTitle') })} />
);
