/*
 * Runs `complaint` on a right, an empty and a wrong text for four of its rules, and expects a
 * complaint only about the wrong one.
 */
import { complaint } from './FormInput';

test.each([
  { rule: 'ip', right: '192.168.110.1', wrong: '192.168.1' },
  { rule: 'ssidName', right: 'Linden guests', wrong: 'x'.repeat(33) },
  { rule: 'ssidPassword', right: 'secret12', wrong: 'secret' },
  { rule: 'other', right: '30', wrong: 'thirty' },
] as const)('a field checks its text by the rule "$rule" and says nothing while empty', ({ rule, right, wrong }) => {
  // Only the rule "other" calls this; the named rules ignore it.
  const digits = (text: string) => /^\d+$/.test(text);
  expect([right, '', wrong].map((text) => !complaint(text, rule, digits))).toEqual([true, true, false]);
});
