import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getOwner } from '#/model/store/ownership';
import { timeZones } from '../places/timeZones';
import { useAccountState } from '../shared/useAccountState';
import { languageName } from './languages';
import { SignOutRow } from './SignOutRow';
import { useIsSigningOut } from './useIsSigningOut';

/**
 * Leads to the password, time zone, language and privacy policy, and signs the user in or out. For the international
 * edition.
 */
export default function GreadSetEn() {
  const t = I18n.t;
  useHeader({ title: t('account.setAccount') });
  const login = useAccountState('nimboAuth');
  // The user's projects stay on the phone until he signs out.
  const hasLoginExpired = !login && !!getOwner();
  const isSigningOut = useIsSigningOut();
  const expiredNote = hasLoginExpired ? t('account.keptUntilSignOut') : undefined;
  return (
    <Screen>
      <Rows>
        <Row title={t('userCenterIntl.password')} icon="lock" onPress={() => navigate('UserPasswordEn')} />
        <Row
          title={t('userCenterIntl.timeZone')}
          icon="clock"
          value={timeZones.find(({ key }) => key === login?.timeZone)?.city}
          onPress={() => navigate('UserTimeZoneEn')}
        />
        <Row
          title={t('userCenterIntl.language')}
          icon="translate"
          value={languageName(I18n.locale)}
          onPress={() => navigate('LanguageSetting')}
        />
        <Row title={t('userCenterIntl.privacyPolicy')} icon="shield-lock" onPress={() => navigate('PrivacyPolicy')} />
      </Rows>
      <Rows note={login ? t('account.signedInAs', { account: login.account }) : expiredNote}>
        {login || isSigningOut ? null : <Row title={t('login.goLogin')} onPress={() => navigate('Login')} />}
        {login || hasLoginExpired || isSigningOut ? <SignOutRow /> : null}
      </Rows>
    </Screen>
  );
}
