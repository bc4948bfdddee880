import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { askSignOut } from '../askSignOut';
import { useAccountState } from '../useAccountState';

/** Signing out saves what the cloud doesn't have yet, which can take a while. */
export const SignOutRow = () => (
  <>
    <Row title={I18n.t('common.exit')} danger arrow={false} onPress={askSignOut} />
    <LoadingModal visible={!!useAccountState('fetching')} txt={I18n.t('account.signingOut')} />
  </>
);
