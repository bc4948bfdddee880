import { overlays } from '#/core/overlays';
import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { openUnasked, rememberPassword } from '#/model/onSite/knownPasswords';
import { networkStore } from '#/model/store/networkStore';
import { phoneId } from '../../platform/simulatedPhone';
import { takeNewPhone } from './newPhone';

const hotel = { lnid: 'hotel' };
const everything = async () => ({
  dialogs: overlays.list(),
  login: store.getState().app.nimboAuth,
  answer: queryClient.getQueryData(['answer']),
  networks: networkStore.queryNetwork({ filter: () => true }),
  stored: await kvStorage.readData('note').catch(() => undefined),
  // Kept in a collection in a module's variable.
  password: await openUnasked(hotel, '10.0.0.1', async (password) => password),
});

test('a new phone remembers nothing of the one before', async () => {
  await takeNewPhone();
  const [fresh, id] = [await everything(), phoneId()];
  overlays.show({ kind: 'alert', buttons: [] });
  store.dispatch(appActions.setNimboAuth({ key: 'key', account: 'somebody' } as never));
  queryClient.setQueryData(['answer'], 42);
  await networkStore.createNetwork(hotel);
  await kvStorage.save('note', 'kept');
  rememberPassword(hotel, '10.0.0.1', 'secret');
  const used = await everything();
  for (const [name, value] of Object.entries(fresh)) expect(used).not.toHaveProperty(name, value);
  await takeNewPhone();
  expect(await everything()).toEqual(fresh);
  expect(phoneId()).not.toBe(id);
});
