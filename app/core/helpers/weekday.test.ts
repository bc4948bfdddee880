import { I18n } from '#/core/text/I18n';
import { weekdayNameCnMap } from './spare';
import { weekdayEn, weekdayNameMap } from './weekday';

test('names and keys of the days match, also after the language has changed', () => {
  const texts = jest.spyOn(I18n, 't');
  for (const language of ['en', 'xx']) {
    if (language === 'xx') texts.mockImplementation((key) => `xx ${key}`);
    expect(Object.values(weekdayNameMap)).toEqual(weekdayEn.map((day) => I18n.t(`common.${day}`)));
    for (const day of weekdayEn) expect(weekdayNameCnMap[weekdayNameMap[day]]).toBe(day);
  }
  expect(weekdayNameCnMap['some other text']).toBeUndefined();
});
