/*
 * Runs `validateName` against a real store entry, first in use and then marked as deleted.
 */
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { validateName } from './validateName';

test('a project’s name must be free; other names may repeat', async () => {
  await networkStore.createNetwork({ lnid: 'n1', networkName: 'Hotel' });
  // With its trailing blank, `Hotel ` is not compared with the taken names at all, so the answer
  // is about the naming rules and not about a duplicate.
  const keys = {
    Hotel: 'validate.projectRedundant',
    'Hotel ': 'validate.projectNameRules',
    '': 'validate.projectNotNull',
  };
  for (const [name, key] of Object.entries(keys)) {
    expect(validateName(name)).toEqual({ success: false, message: I18n.t(key) });
  }
  expect(validateName('Hotel', 'scheme')).toEqual({ success: true, message: '' });
  expect(validateName('Hotel 2')).toEqual({ success: true, message: '' });
  // It waits for the Internet to be deleted in the cloud, too.
  await networkStore.updateNetwork({ lnid: 'n1', syncNimboStatus: 'DELETE' });
  expect(validateName('Hotel')).toEqual({ success: true, message: '' });
});
