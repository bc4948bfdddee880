import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { useSignOut } from './useSignOut';

/**
 * A row that signs the user out, after a question. It also stands there after a login has expired, because the user's
 * data is still visible.
 */
export function SignOutRow() {
  const { askToSignOut, wait } = useSignOut();
  return (
    <>
      <Row title={I18n.t('common.exit')} danger arrow={false} onPress={askToSignOut} />
      {wait}
    </>
  );
}
