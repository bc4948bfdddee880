import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { networkStore } from '#/model/store/networkStore';
import { storage } from '#/platform/storage';
import { deleteUnfinishedProject, readUnfinishedProjects, storeUnfinishedProject } from './unfinishedProjects';

const signIn = (account: string) => store.dispatch(appActions.setNimboAuth({ account, key: account } as NimboAuth));
const begin = (id: string) =>
  storeUnfinishedProject({
    mainDeviceSn: id,
    networkId: id,
    networkName: id,
    networkMgrPwd: `password of ${id}`,
    isFixed: false,
  });
const begun = async () => (await readUnfinishedProjects()).map(({ networkMgrPwd }) => networkMgrPwd);

test("other users' abandoned creations do not push out the notes of a user", async () => {
  await begin('made by nobody');
  signIn('first');
  await begin('mine');
  signIn('second');
  for (let i = 0; i < 9; i++) await begin(`abandoned ${i}`);
  signIn('first');
  expect(await begun()).toEqual(['password of mine', 'password of made by nobody']);
});

test.each([
  ['common.cancel', 'rejected'],
  ['createNet2.goOnAnyway', 'fulfilled'],
])('if the phone is full, the user decides before the devices get a new password: %s', async (text, status) => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  const full = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('disk full'));
  const beginning = Promise.allSettled([begin('unnoted')]);
  while (!overlays.list().length) await commonDelay(10);
  full.mockRestore();
  const [question] = overlays.list();
  overlays.close(question?.id ?? 0);
  const buttons = question?.entry.kind === 'alert' ? question.entry.buttons : [];
  buttons.find((button) => button.text === I18n.t(text))?.onPress?.();
  expect(await beginning).toMatchObject([{ status }]);
});

test('the note of a creation is deleted only once the phone has stored the record of the network', async () => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  signIn('third');
  await begin('site');
  const full = jest.spyOn(storage, 'setItem').mockRejectedValue(new Error('disk full'));
  await networkStore.createNetwork({ lnid: 'site' });
  full.mockRestore();
  await deleteUnfinishedProject('site');
  expect(await begun()).toContain('password of site');
  await networkStore.flushDb();
  await deleteUnfinishedProject('site');
  expect(await begun()).not.toContain('password of site');
});
