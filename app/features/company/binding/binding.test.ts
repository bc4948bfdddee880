/*
 * Runs the three kinds of request in `relations` against the simulator, over a line that can be
 * told to fail. The tests sign in as one person to send a request and as another to answer it, so
 * each call acts for whoever signed in last. A fault stays in force until it is replaced or the
 * line is mended. Most steps check that `sendRequest` and `endRelation` judge by what the cloud
 * holds, not by whether an answer came.
 */
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { getBindMsgList, verifyCustomerBindProvider } from '#/services/cloud/customerBind';
import { useSimulator } from '#/testing/simulator';
import { getMembership, readMembership } from '../membership';
import { verifyAuthProviderIntl } from '../requests';
import { endRelation, joinRequest, nameOf, providerRequest, recognitionRequest, sendRequest } from './relations';

const line = useFaultyLine(useSimulator(), '/');

beforeEach(() => {
  line.mend();
  jest.spyOn(console, 'log').mockImplementation();
});

/**
 * Reads the messages of the signed-in user, so the receiver of the request must sign in first.
 * Relies on the newest message coming first.
 */
const newest = async () => (await getBindMsgList()).data?.[0]?.id ?? 0;

test.each([
  ['joining', joinRequest, 'owner@example.com', 'manager@example.com', '/company/join?'],
  ['authorising', recognitionRequest, 'installer@example.com', 'rina@example.com', '/auth/add?'],
  ['providing', providerRequest, 'installer@example.com', 'rina@example.com', '/customer/add?'],
])('%s: a lost answer fails neither a request nor its withdrawal', async (_, kind, account, contact, path) => {
  await signIn(account);
  expect(await kind.read()).toMatchObject({ state: 'none' });
  // Cuts just the sending, so the check that follows can read the state. It finds no waiting
  // request, and the call has to fail.
  line.fault = ({ route }) => (route.includes(path) ? 'cut' : undefined);
  await expect(withShortTimeouts(() => sendRequest(kind, contact))).rejects.toThrow();
  // Here the request arrives and its answer doesn't. `sendRequest` still succeeds, because reading
  // shows a waiting request to the same contact.
  line.fault = ({ method }) => (method === 'POST' ? 'lost' : undefined);
  await sendRequest(kind, contact);
  const waiting = await kind.read();
  expect(waiting).toMatchObject({ state: 'waiting', phone: contact });
  // `endRelation` reads before and after it writes. Only writes fail here, so it gets as far as
  // ending the request, then still finds it waiting and throws.
  line.fault = ({ method }) => (method === 'POST' ? 'cut' : undefined);
  await expect(withShortTimeouts(() => endRelation(kind, waiting))).rejects.toThrow();
  line.fault = ({ method }) => (method === 'POST' ? 'lost' : undefined);
  await endRelation(kind, waiting);
  expect(await kind.read()).toMatchObject({ state: 'none' });
});

test('a request that was answered meanwhile can’t be withdrawn, but its relation can be ended', async () => {
  await signIn();
  await sendRequest(providerRequest, 'rina@example.com');
  const waiting = await providerRequest.read();
  await signIn('rina@example.com');
  await verifyCustomerBindProvider(await newest(), true);
  await signIn();
  // The state was "waiting" when the user saw it and is "bound" now, so ending it would do more
  // than he agreed to.
  await expect(endRelation(providerRequest, waiting)).rejects.toThrow('changed');
  const bound = await providerRequest.read();
  expect(bound).toMatchObject({ state: 'bound', name: 'Rina Hartono', company: 'Meridian Distribution' });
  await endRelation(providerRequest, bound);
  expect(await providerRequest.read()).toMatchObject({ state: 'none' });

  // The user has withdrawn the request on another phone, and sent it again.
  await sendRequest(providerRequest, 'rina@example.com');
  // `waiting` belongs to the earlier request. State and phone still match, and `endRelation` ends
  // the relation that it has just read, not the one passed in, so an outdated id does no harm.
  await endRelation(providerRequest, waiting);

  await sendRequest(providerRequest, 'colleague@example.com');
  await signIn('colleague@example.com');
  await verifyCustomerBindProvider(await newest(), true);
  await signIn();
  // Both relations are "bound", so only the phone tells them apart. Unbinding takes no id: without
  // this comparison, the new provider would be dropped.
  await expect(endRelation(providerRequest, bound)).rejects.toThrow('changed');
  expect(await providerRequest.read()).toMatchObject({ state: 'bound', phone: 'colleague@example.com' });
});

test('a company becomes a service provider at the level that the reviewer gives it', async () => {
  await signIn();
  await sendRequest(recognitionRequest, 'rina@example.com');
  await signIn('rina@example.com');
  await verifyAuthProviderIntl(await newest(), true, 'Two');
  await signIn();
  expect(await recognitionRequest.read()).toMatchObject({ state: 'accepted' });
  // Unlike `joinRequest`, reading a `recognitionRequest` doesn't refresh the membership, so this
  // must come before `getMembership`.
  await readMembership();
  expect(getMembership().team).toMatchObject({ teamType: 'Provider', providerLevel: 'Two' });
});

// Only a small "unknown" at the start gives way to the contact. "Unknown-13" fails that test,
// which heeds capitals, but matches the second one, which doesn't, and becomes empty.
test.each([
  ['Rina', 'Rina'],
  ['unknown-13', '13@example.com'],
  ['Unknown-13', ''],
  ['The unknown', ''],
])('the name %s', (name, shown) => expect(nameOf(name, '13@example.com')).toBe(shown));
