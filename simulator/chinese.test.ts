/*
 * Checks the two halves of the translation: how a request's language is chosen, and which fields
 * of a reply change.
 */
import { speaksChinese, translateReply } from './chinese';

test('a phone is answered in its language', () => {
  const refererFor = (lang: string) => ({
    headers: { referer: `http://localhost/?edition=default${lang}`, 'accept-language': 'zh-CN' },
  });
  // Without `lang` in the referer, the `zh-CN` header decides. Without headers the answer is
  // false.
  expect([refererFor('&lang=zh'), refererFor('&lang=en'), refererFor(''), { headers: {} }].map(speaksChinese)).toEqual([
    true,
    false,
    true,
    false,
  ]);
});

test('texts of the cloud are translated, but not names given by users, nor states', () => {
  // 'Office' stands in two fields: `groupName` belongs to the user, `sceneTypeName` to the cloud.
  const reply = {
    groupName: 'Office',
    name: 'Cameras',
    status: 'online',
    rows: [{ sceneTypeName: 'Office', solution: 'Check its power supply and its network cable.' }],
    log: 'Bar has been offline for a while.',
    execTypeName: 'Ports',
  };
  expect(translateReply(reply)).toEqual({
    ...reply,
    rows: [{ sceneTypeName: '办公', solution: '请检查电源和网线。' }],
    log: 'Bar 已离线一段时间。',
    execTypeName: '端口',
  });
});
