import type { configure } from '#/core/settings';
import { formFor, I18n, setLanguage } from './I18n';
import { unbroken } from './unbroken';

test('texts follow the language, fill their placeholders and fall back to English', async () => {
  expect(I18n.t('common.cancel')).toBe('Cancel');
  await setLanguage('zh-Hans-CN');
  expect(I18n.t('common.cancel')).toBe('取消');
  expect(I18n.t('common.pressAgainToExit', { name: 'X' })).toContain('X');
  await setLanguage('ru-RU');
  expect(I18n.t('common.cancel')).toBe('Отмена');
  expect(I18n.t('common.labelled', { label: 'km', value: 1.5 })).toBe('km: 1,5');
  await setLanguage('en');
});

test('the language chosen last stays, also if the texts of an earlier one arrive later', async () => {
  jest.resetModules();
  const newModule: { I18n: typeof I18n; setLanguage: typeof setLanguage } = require('./I18n');
  const slowChange = newModule.setLanguage('zh');
  await newModule.setLanguage('es');
  await slowChange;
  expect(newModule.I18n.locale).toBe('es');
});

test('each edition takes its own set first, and from the other what it lacks', () => {
  const read = (edition: 'intl' | 'homeIntl') => {
    let text = '';
    jest.isolateModules(() => {
      (require('#/core/settings') as { configure: typeof configure }).configure({ edition });
      jest.doMock('#/core/text/installer/en', () => ({ a: { both: 'installer', own: 'x' } }));
      jest.doMock('#/core/text/home/en', () => ({ a: { both: 'home', other: 'y' } }));
      const { I18n: catalogue } = require('./I18n') as { I18n: typeof I18n };
      text = ['both', 'own', 'other'].map((key) => catalogue.t(`a.${key}`)).join(' ');
    });
    return text;
  };
  expect(read('intl')).toBe('installer x y');
  expect(read('homeIntl')).toBe('home x y');
});

test('a word takes the form that goes with its number', async () => {
  jest.resetModules();
  const formsOf = { en: 'try|tries', zh: '次' };
  jest.doMock('#/core/text/installer/en', () => ({ a: { tries: `{{n}} {{n|${formsOf.en}}}`, own: '{{n|one|more}}' } }));
  jest.doMock('#/core/text/installer/zh', () => ({ a: { tries: `{{n}} {{n|${formsOf.zh}}}` } }));
  const newModule: { I18n: typeof I18n; setLanguage: typeof setLanguage } = require('./I18n');
  const textsFor = (...numbers: number[]) => numbers.map((n) => newModule.I18n.t('a.tries', { n }));
  expect(textsFor(0, 1, 2)).toEqual(['0 tries', '1 try', '2 tries']);
  await newModule.setLanguage('zh');
  expect(textsFor(1, 2)).toEqual(['1 次', '2 次']);
  // A text that only the English catalogue has takes the English form.
  expect(newModule.I18n.t('a.own', { n: 1 })).toBe('one');

  const russian = [1, 21, 2, 24, 5, 11, 12, 111, 0].map((n) => formFor('ru', n));
  expect(russian).toEqual([0, 0, 1, 1, 2, 2, 2, 2, 2]);
});

test('lines end neither within "Wi-Fi" nor within a word of a language without spaces', () => {
  const withVisibleSigns = (text: string) => unbroken(text).replaceAll('\u2060', '+').replaceAll('\u200b', '|');
  expect(withVisibleSigns('Join the Wi-Fi.')).toBe('Join the Wi-+Fi.');
  expect(withVisibleSigns('Guest Wi-Fi')).toBe('Guest Wi-Fi');
  expect(withVisibleSigns('အကောင့်ဖွင့်ပါ။')).toBe('အ+ကော+င့်ဖွ+င့်ပါ။');
  const thai = 'เมื่อเครื่องนี้ออนไลน์แล้ว ให้เปิดหน้านี้อีกครั้งผ่านคลาวด์';
  expect(withVisibleSigns(thai)).toBe(`${thai.slice(0, -6)}|ค+ล+า+ว+ด์|`);
});
