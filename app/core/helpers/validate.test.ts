import { configure, settings } from '#/core/settings';
import { I18n, LANGUAGES, setLanguage } from '#/core/text/I18n';
import {
  checkKestroPassword,
  checkName,
  checkUrl,
  type NameKind,
  validateCompPhoneIntl,
  validatePhone,
} from './validate';

const { edition } = settings;
afterEach(() => void configure({ edition }));

test.each([
  ['Abcdef1', 'utils.devPwdMinLen8'],
  ['Abcdefg1', ''],
  [`a1${'x'.repeat(28)}`, ''],
  [`a1${'x'.repeat(29)}`, 'utils.devPwdMaxLen31'],
  ['abcd efg1', 'utils.devPwdOnlyContainCharNumEn'],
  ["abcd'efg1", 'utils.devPwdOnlyContainCharNumEn'],
  ['abcdefg密1', 'utils.devPwdOnlyContainCharNumEn'],
  ['my-pelvo-1', 'utils.devPwdNoPelvo'],
  ['my-PELVO-1', ''],
  ['12345678', 'utils.devPwdNoAllCharAndNumEn'],
  ['abcdEFGH', 'utils.devPwdNoAllCharAndNumEn'],
  ['1234567!', ''],
])('device password %s: %s', (password, key) => {
  configure({ edition: 'intl' });
  expect(checkKestroPassword(password)).toEqual({ isValid: !key, msg: key && I18n.t(key) });
});

test('a build without a factory password still accepts passwords', () => {
  const { deviceFactoryPassword } = settings;
  configure({ deviceFactoryPassword: '' });
  expect(checkKestroPassword('Abcdefg1').isValid).toBe(true);
  configure({ deviceFactoryPassword });
});

test.each<[NameKind, string, string]>([
  ['progectName', 'Hotel 2_a@b-c', ''],
  ['progectName', '一二三四五六七八九十', ''],
  ['progectName', '一二三四五六七八九十一', 'validate.projectNameRules'],
  ['progectName', 'Hotel ', 'validate.projectNameRules'],
  ['progectName', 'Hotel!', 'validate.projectNameRules'],
  ['progectName', '', 'validate.projectNotNull'],
  ['description', 'two words', 'validate.remarkRules'],
  ['companyName', 'elevenchars', 'validate.companyNameRules'],
  ['companyName', 'twelve_chars', ''],
  ['companyName', '四个汉字', ''],
])('%s %p: %s', (kind, text, key) => {
  expect(checkName(text, kind)).toEqual({ success: !key, message: key && I18n.t(key) });
});

test('phone numbers', () => {
  expect(validatePhone('13800138000').success).toBe(true);
  expect(validatePhone('1380013800').message).toBe(I18n.t('validate.phoneRules'));
  expect(validatePhone('').message).toBe(I18n.t('validate.phoneNull'));
  for (const text of ['+(123) 456 7890', '123-456', 'Tel:\n123.456.78']) {
    expect(validatePhone(text, 'phoneIntl').success).toBe(true);
  }
  for (const text of ['12-3456', 'call 123456', '+ 123456']) {
    expect(validatePhone(text, 'phoneIntl').success).toBe(false);
  }
  expect(validateCompPhoneIntl('')).toMatchObject({ successPhone: true, message: '' });
});

test.each([
  ['https://example.com', true],
  ['http://192.168.1.1:8080/a?b=c#d', true],
  ['HTTPS://sub.example.com/x', true],
  ['https://例子.中国', true],
  ['example.com', false],
  ['ftp://example.com', false],
  ['https://', false],
  ['https://example', false],
  ['https://300.1.1.1', false],
  ['https://user@example.com', false],
  ['https://example.com/a b', false],
  ['javascript:alert(1)//https://example.com', false],
])('%s is a web address: %p', (text, valid) => {
  expect(checkUrl(text)).toBe(valid);
});

test.each(LANGUAGES)('the default name of a project is valid, in %s', async (language) => {
  await setLanguage(language);
  expect(checkName(I18n.t('project.defaultName', { time: '240930' }), 'progectName')).toEqual({
    success: true,
    message: '',
  });
  await setLanguage('en');
});
