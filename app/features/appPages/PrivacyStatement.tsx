/*
 * Builds the privacy page from translated texts, one for each permission, below an introduction.
 */
import { useHeader } from '#/components/header/useHeader';
import { I18n } from '#/core/text/I18n';
import { Paragraphs } from './Paragraphs';

/**
 * Endings of the text keys, in the order shown: `shot` is looked up as `privacy.shot`. A new entry
 * needs its text.
 */
const permissions = [
  'readId',
  'shot',
  'location',
  'gps',
  'findAccount',
  'readSd',
  'writeSd',
  'device',
  'wlan',
  'getNetwork',
  'configNetwork',
  'linkWlan',
  'configWlan',
  'configGps',
  'sendMsg',
  'controllNetwork',
  'light',
  'config',
  'showAlarm',
];

/** Which permissions the application uses, and what for. */
export default function PrivacyStatement() {
  useHeader({ title: I18n.t('privacy.title') });
  const texts = [`${I18n.t('privacy.subTitle2')} `, ...permissions.map((name) => I18n.t(`privacy.${name}`))];
  return <Paragraphs named head={I18n.t('privacy.subTitle1')} texts={texts} />;
}
