import { useHeader } from '#/components/header/useHeader';
import { tell } from '#/components/overlay/tell';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { lineOf } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { reset } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { kvStorage } from '#/core/storage/kvStorage';
import { persistor, store } from '#/core/store/store';
import { I18n, LANGUAGES, setLanguage } from '#/core/text/I18n';
import { restartApp } from '#/platform/phone';
import { addToLogin } from '../shared/accountState';
import { englishName, languageName, languageOf } from './languages';

/**
 * Changes the language and opens the home screen anew, because open screens keep their texts. Restarts the application
 * instead if the language needs another line height.
 */
const changeLanguage = async (language: string) => {
  if (language === languageOf(I18n.locale)) return;
  const height = lineOf(20);
  try {
    await setLanguage(language);
    // Another language was chosen while the texts were loaded.
    if (I18n.locale !== language) return;
    await kvStorage.save('appLanguage', language);
    // The cloud's pages use it.
    addToLogin(store.getState().app.nimboAuth?.key, { language });
    if (lineOf(20) !== height) {
      // Open screens would keep their line height, which cuts off the letters.
      await persistor.flush();
      return await restartApp();
    }
    reset([{ routeName: 'HomeTabs', params: Constant.isHomeApp() ? undefined : { screen: 'UserCenter' } }]);
  } catch (error) {
    tell('common.notice', reasonOf(error));
  }
};

/** Lists the languages. A tap changes the language of the application. */
export default function LanguageSetting() {
  useHeader({ title: I18n.t('userCenterIntl.language') });
  const current = languageOf(I18n.locale);
  return (
    <Screen>
      <Rows note={I18n.t('userCenterIntl.languageNote')}>
        {LANGUAGES.map((language) => (
          <Row
            key={language}
            title={languageName(language)}
            note={englishName(language)}
            chosen={language === current}
            onPress={() => void changeLanguage(language)}
          />
        ))}
      </Rows>
    </Screen>
  );
}
