import { accountName, isAccountPassword, isMailAddress, isPhoneNumber, phoneDigits } from './accountRules';

const good = {
  phone: ['19900000001'],
  password: ['abc12', 'ab_cd', 'a`~!@#$%^&*()_+<', 'a>?:{},.\\/;[]-"\'', '1234567890123456'.replace('6', 'x')],
  mail: ['a@example.com', "o'neil+net@mail.example", 'name@host'],
};
const bad = {
  phone: ['29900000001', '1990000000', '199000000011', '1990000000a'],
  password: ['abcde', '12345', '!!!!!', 'abc1', 'abcdefgh123456789', 'abc 12', 'abc=12', 'abc|12', '密码abc12'],
  mail: ['name', 'a@example.com ', 'a@-example.com', 'a@example..com', 'a b@example.com', ''],
};
const rules = { phone: isPhoneNumber, password: isAccountPassword, mail: isMailAddress };

test.each(Object.keys(rules) as (keyof typeof rules)[])('%s', (kind) => {
  expect(good[kind].filter((text) => !rules[kind](text))).toEqual([]);
  expect(bad[kind].filter(rules[kind])).toEqual([]);
});

test.each(['199 0000 0001', '+86 199-0000-0001', '008619900000001'])('the phone fills in %s', (text) => {
  expect(phoneDigits(text)).toBe('19900000001');
  expect(accountName(text)).toBe('19900000001');
});

test('a name that holds a number stays as it is', () => {
  expect(accountName(' shop19900000001@example.com ')).toBe('shop19900000001@example.com');
});
