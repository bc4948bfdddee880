import { withStop } from './useCreation';

test.each([
  ['group table is full', 'group table is full.'],
  ['The devices are busy.', 'The devices are busy.'],
  ['no answer (5)', 'no answer (5).'],
  ['设备忙', '设备忙。'],
  ['设备忙。', '设备忙。'],
])('a device’s reason becomes a sentence: %s', (reason, sentence) => {
  expect(withStop(reason)).toBe(sentence);
});
