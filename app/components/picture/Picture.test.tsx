/*
 * Checks which language a picture speaks: its plain name follows the language that is set, its
 * `_EN` name doesn't.
 */
import { render, screen } from '@testing-library/react-native';
import { setLanguage } from '#/core/text/I18n';
import { getImage } from './getImage';
import { Picture } from './Picture';

test('a picture named as English says its words in English whatever the language', async () => {
  await setLanguage('zh');
  render(<Picture source={getImage('NetInfoDetail_FindCamera_tipImg1')} />);
  expect(JSON.stringify(screen.toJSON())).toContain('网关');
  // Chinese is still set here, so the English word can only come from the picture's `english`
  // field.
  render(<Picture source={getImage('NetInfoDetail_FindCamera_tipImg1_EN')} />);
  expect(JSON.stringify(screen.toJSON())).toContain('Gateway');
  await setLanguage('en');
});
