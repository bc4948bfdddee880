import { setLanguage } from './I18n';
import { labelled, listed, sentences } from './phrases';

test.each([
  ['en', 'Model: X5', 'Hall, Bar', 'Not saved. Try again.', 'Not saved: busy'],
  ['zh', 'Model：X5', 'Hall、Bar', 'Not saved.Try again.', 'Not saved：busy'],
])('%s joins texts with its own signs', async (language, ...told) => {
  await setLanguage(language);
  const joined = [sentences('Not saved.', undefined, 'Try again.'), sentences('', 'Not saved', 'busy', false)];
  expect([labelled('Model', 'X5'), listed(['Hall', 'Bar']), ...joined]).toEqual(told);
  await setLanguage('en');
});
