import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';

/** If the family already uses the router, the user needs an invitation, not a reset. */
export const FamilyRouter = () => (
  <Notice tone="primary" text={I18n.t('createNet.familyRouter', { share: I18n.t('netShare.shareTitle') })} />
);
