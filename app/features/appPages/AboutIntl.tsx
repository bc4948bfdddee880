/*
 * Lists rows that each open a page or offer the report, below the brand block. `Brand` gets no
 * handlers here, so tapping the logo or the introduction does nothing. The row with the version
 * also leads to the update page, and the system log row calls `offerReport` directly instead of
 * navigating.
 */
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getAppVersion } from '#/platform/phone';
import { Brand } from './Brand';
import { offerReport } from './offerReport';

/** Shows the version, and leads to updates, agreements, licences and a report for the makers. */
export default function AboutIntl() {
  useHeader({ title: I18n.t('home.aboutUs') });
  return (
    <Screen>
      <Brand />
      <Rows>
        <Row
          title={I18n.t('home.versionIs', { appVersionEn: getAppVersion() })}
          value={I18n.t('update.check')}
          onPress={() => navigate('Update')}
        />
        <Row title={I18n.t('privacy.title')} onPress={() => navigate('PrivacyStatement')} />
        <Row title={I18n.t('DisclaimerIntl.title')} onPress={() => navigate('Disclaimer')} />
        <Row title={I18n.t('home.licences')} onPress={() => navigate('Licences')} />
        <Row title={I18n.t('home.systemLog')} onPress={offerReport} />
      </Rows>
    </Screen>
  );
}
