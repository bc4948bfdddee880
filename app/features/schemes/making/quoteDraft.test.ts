/*
 * Follows one stored draft through changes of user, replacement, deletion and an expired login.
 * The steps build on each other through the shared store and storage, so their order matters.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { dropDraft, keepDraft, readDraft } from './quoteDraft';
import type { SchemeRequest } from './schemeRecords';
import type { SchemeWish } from './schemeService';

const request = (startedAt: number, name: string): SchemeWish => ({
  scheme: { begun: startedAt, sceneType: 'hotel', answers: { name } } as SchemeRequest,
});
/**
 * `userFlag` equals the account unless given, so the later sign-in as another account with the
 * flag `ann` is still the same user.
 */
const signIn = (account: string, userFlag = account) => store.dispatch(appActions.setNimboAuth({ account, userFlag }));

test('the latest quote is kept for its user until it is made', async () => {
  signIn('ann');
  await keepDraft(request(1, 'old'), 'MSPlaceSelect');
  await keepDraft(request(2, 'Seaview'), 'MSNameInput');
  signIn('bob');
  expect(await readDraft()).toBeUndefined();
  signIn('ann');
  const kept = { step: 'MSNameInput', wish: { scheme: { answers: { name: 'Seaview' } } } };
  expect(await readDraft()).toMatchObject(kept);
  signIn('ann@example.com', 'ann');
  expect(await readDraft()).toMatchObject(kept);

  // Has no `scheme`, so it can't replace Seaview's answers. Dropping it, begun at 3, or the old
  // request, begun at 1, leaves the draft begun at 2.
  const inn = { scene: 'hotel', grade: 'small', begun: 3, name: 'Inn' };
  await keepDraft(inn, 'MSNameInput');
  await dropDraft(inn);
  await dropDraft(request(1, 'old'));
  expect(await readDraft()).toMatchObject(kept);
  await dropDraft(request(2, 'Seaview'));
  expect(await readDraft()).toBeUndefined();
  await keepDraft(inn, 'MSNameInput');
  await dropDraft(request(2, 'Seaview'));
  expect(await readDraft()).toMatchObject({ wish: { name: 'Inn' } });

  // The login expires while the user answers.
  store.dispatch(appActions.clearAccount());
  expect(await readDraft()).toMatchObject({ wish: { name: 'Inn' } });
  // Bob would see a draft with an empty owner, so this one must carry an owner even without a
  // login.
  await keepDraft(request(4, 'Harbour'), 'MSNameInput');
  signIn('bob');
  expect(await readDraft()).toBeUndefined();
});
