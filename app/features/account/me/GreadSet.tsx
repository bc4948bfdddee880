import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { settings } from '#/core/settings';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getOwner } from '#/model/store/ownership';
import { SignOutRow } from './SignOutRow';

/**
 * Shows which account is signed in, with the button to sign out. If no data of a user is on the phone, there is only a
 * row without a function. The international edition has `GreadSetEn` instead.
 */
export default function GreadSet() {
  const t = I18n.t;
  useHeader({ title: t('account.setAccount') });
  // Not read again: signing out clears both before this page closes.
  const [login] = useState(() => store.getState().app.nimboAuth);
  const [owner] = useState(() => getOwner());
  return (
    <Screen>
      {login || owner ? (
        <Rows note={login ? t('account.signedInAs', { account: login.account }) : t('account.keptUntilSignOut')}>
          <SignOutRow />
          {login?.account === settings.developerAccount ? (
            <Row title={t('account.comonCom')} onPress={() => navigate('comonComponents')} />
          ) : null}
        </Rows>
      ) : (
        <Rows>
          <Row title={t('common.common')} onPress={() => toast.showCenterTips(t('common.noRelease'), 2000)} />
        </Rows>
      )}
    </Screen>
  );
}
