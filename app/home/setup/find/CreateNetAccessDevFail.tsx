import { I18n } from '#/core/text/I18n';
import { ResetPage } from './ResetPage';

/** The router doesn't answer as one of ours should. */
export default function CreateNetAccessDevFail() {
  return <ResetPage title={I18n.t('createNet.noaccessDevPageTitle')} heading={I18n.t('createNet.noaccssDevTitle')} />;
}
