import { commonDelay } from '#/core/helpers/time';
import { type AlertButton, overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type Fault, type SentRequest, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { syncShareNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import { clipboard } from '#/platform/clipboard';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { acceptShare } from './acceptShare';
import { noticeRecvShareNetwork } from './noticeRecvShareNetwork';
import { shareNetToOthers } from './shareNetToOthers';
import { shareProject } from './shareProject';

const sim = useSimulator();
const line = useFaultyLine(sim);

/** The offers on screen, at most one. */
const offers = () => overlays.list().flatMap(({ id, entry }) => (entry.kind === 'alert' ? [{ id, ...entry }] : []));
const answer = (style?: AlertButton['style']) => {
  expect(offers()).toHaveLength(1);
  for (const { id, buttons } of offers()) {
    overlays.close(id);
    buttons.find((button) => button.style === style)?.onPress?.();
  }
};
const isImport =
  (fault: Fault) =>
  ({ route }: SentRequest) =>
    /share.import/.test(route) ? fault : undefined;
const findOn = async (message: string) => {
  await clipboard.setString(message);
  await shareProject();
};

test('a home owner is offered the network on the clipboard until he dismisses or accepts it', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  configure({ edition: 'homeIntl' });
  await signIn();
  const { nimboGroupId } = networkOf(sim, 'maplestreet001');
  const offer = async () => {
    const { shareCode } = await withTenant({}, () => shareNetToOthers(nimboGroupId));
    return I18n.t('netShare.copyThisMessage', { networkName: 'Office', shareCode, account: 'a@example.com' });
  };
  const [first, second] = [await offer(), await offer()];
  store.dispatch(appActions.clearAccount());
  await findOn(first);
  expect(offers()).toEqual([]);

  await signIn('owner@example.com');
  const looking = shareProject();
  store.dispatch(appActions.clearAccount());
  await looking;
  expect(offers()).toEqual([]);

  await signIn('owner@example.com');
  await findOn(first);
  await findOn(first);
  answer('cancel');
  await findOn(second);
  line.fault = isImport('cut');
  answer();
  while (!offers().length) await commonDelay(20);
  line.mend();
  await findOn(first);
  await findOn(second);
  // Only the question whether to try again is on screen.
  answer();
  while (!networkStore.getNetworkCount()) await commonDelay(20);
  await syncEnd();
  const takenNetworks = networkStore.queryNetwork({ filter: ({ lnid }) => lnid === 'maplestreet001' });
  expect(takenNetworks).toMatchObject([{ isShared: true }]);
  expect(await clipboard.getString()).toBe('');
});

const OFFICE = 'Maple Street Office';
const busy = { code: 5001, msg: 'busy' };

/** Has the installer offer the office to the colleague, whose application finds the offer. */
const offerToColleague = async () => {
  configure({ edition: 'intl' });
  store.dispatch(appActions.clearAccount());
  await signIn();
  const { nimboGroupId } = networkOf(sim, 'maplestreet001');
  const { shareCode = '' } = await withTenant({}, () => shareNetToOthers(nimboGroupId));
  store.dispatch(appActions.clearAccount());
  await signIn('colleague@example.com');
  await findOn(I18n.t('netShare.copyThisMessageEn', { networkName: OFFICE, shareCode, account: 'a@example.com' }));
  return { shareCode, networkName: OFFICE };
};

/** Shares another project of the same name with the colleague. */
const followNamesake = async () => {
  const hotel = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001');
  const guest = sim.world.accounts.find(({ email }) => email === 'colleague@example.com');
  if (!hotel || !guest) throw new Error('They are gone.');
  hotel.name = OFFICE;
  hotel.shares = [{ accountId: guest.id, privilege: 'WRITE', shareCode: '', since: 0 }];
  await syncShareNetworks();
};
const readOffer = async () => [await clipboard.getString(), store.getState().app.shareParse];

test.each(['cut', busy] as const)('an acceptance that was answered %j can be tried again', async (fault) => {
  const offer = await offerToColleague();
  await followNamesake();
  const { shareCode } = offer;
  line.fault = isImport(fault);
  expect(await acceptShare(offer)).toMatchObject({ success: false });
  expect(await readOffer()).toEqual([expect.stringContaining(shareCode), expect.objectContaining({ shareCode })]);
  line.mend();
  expect(await acceptShare(offer)).toMatchObject({ success: true });
  expect(await readOffer()).toEqual(['', null]);
  await clipboard.setString('copied since');
  await acceptShare(offer);
  expect(await clipboard.getString()).toBe('copied since');
  const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
  if (office) office.shares = [];
});

test('the clipboard is read once when the application comes back', async () => {
  const read = jest.spyOn(clipboard, 'getString');
  await Promise.all([shareProject(), noticeRecvShareNetwork()]);
  expect(read).toHaveBeenCalledTimes(1);
});
