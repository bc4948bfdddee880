import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { whyNotInCloud } from './afterCreation';

test('a new network that the cloud refuses is not said to get there by itself', () => {
  const why = (syncErrorMsg: string) => whyNotInCloud({ lnid: 'new', syncNimboStatus: 'SYNCERR', syncErrorMsg });
  expect(why('Bound to another account')).toContain('Bound to another account');
  expect([why(''), why(tryLater())]).toEqual(Array(2).fill(I18n.t('createNet2.cloudLater')));
});
