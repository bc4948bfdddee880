import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { usesMail } from '#/features/account';
import { Brand, offerReport } from '#/features/appPages';
import { getAppVersion } from '#/platform/phone';

/** Shows the version, and leads to updates, agreements, licences and a report for the makers. */
export default function HomeAbout() {
  const t = I18n.t;
  useHeader({ title: t('home.aboutUs') });
  return (
    <Screen>
      <Brand />
      <Rows>
        <Row
          title={t('home.versionIs', { appVersionEn: getAppVersion() })}
          value={t('update.check')}
          onPress={() => navigate('Update')}
        />
        <Row title={t('privacy.title')} onPress={() => navigate('PrivacyStatement')} />
        {usesMail() ? null : <Row title={t('register.userRegisterProtocal')} onPress={() => navigate('RegisterXy')} />}
        <Row title={t('home.licences')} onPress={() => navigate('Licences')} />
        <Row title={t('home.systemLog')} onPress={offerReport} />
      </Rows>
    </Screen>
  );
}
