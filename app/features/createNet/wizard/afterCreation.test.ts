import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { storedTexts } from '#/core/text/storedTexts';
import { whyNotInCloud } from './afterCreation';

test('a new network that the cloud refuses is not said to be sent later', () => {
  expect(whyNotInCloud({ lnid: 'new' })).toBe(I18n.t('createNet2.cloudNeedsLogin'));
  store.dispatch(appActions.setNimboAuth({ account: 'installer@example.com' }));
  const why = (syncErrorMsg: string) => whyNotInCloud({ lnid: 'new', syncNimboStatus: 'SYNCERR', syncErrorMsg });
  expect(why('Bound to another account')).toContain('Bound to another account');
  const unasked = ['', ...storedTexts['common.failedForNow']].map(why);
  expect(new Set(unasked)).toEqual(new Set([I18n.t('createNet2.cloudLater')]));
});
