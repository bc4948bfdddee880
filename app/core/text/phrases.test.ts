import { setLanguage } from './I18n';
import { labelled, listed, sentences } from './phrases';

test.each([
  ['en', 'Model: X5', 'Hall, Bar', 'Not saved. Try again.', 'Not saved: busy'],
  ['zh', 'Model：X5', 'Hall、Bar', 'Not saved.Try again.', 'Not saved：busy'],
])('%s joins texts with its own signs', async (language, ...expectedTexts) => {
  await setLanguage(language);
  const joinedSentences = [sentences('Not saved.', undefined, 'Try again.'), sentences('', 'Not saved', 'busy', false)];
  expect([labelled('Model', 'X5'), listed(['Hall', 'Bar']), ...joinedSentences]).toEqual(expectedTexts);
  await setLanguage('en');
});
