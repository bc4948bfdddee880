import { screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { noteSentAway } from '#/model/devices/sentAway';
import { onSite } from '#/model/signIn.fixture';
import { useScreenOnSite } from '../screenOnSite.fixture';
import NetInfoDetailTabsLocal from './NetInfoDetailTabsLocal';

const mockOpened = jest.fn(() => null);
const mockLeft = jest.fn();
jest.mock('./NetworkPage', () => ({ NetworkPage: () => mockOpened(), leavePage: () => mockLeft() }));

const { sim, line, show } = useScreenOnSite();

test('after a restart, the page opens once the main device answers', async () => {
  const network = await onSite(sim, 'maplestreet001');
  noteSentAway(network, 'restarting');
  line.fault = () => 'cut';
  const params = { network, localOnly: true, fromNimbo: false };
  show(<NetInfoDetailTabsLocal route={{ key: 'a', name: 'NetInfoDetailTabsLocal', params }} />);
  await screen.findByText(/^The devices are restarting/, {}, { timeout: 10000 });
  expect(mockOpened).not.toHaveBeenCalled();
  // During another try, the page stays as it is.
  const reason = /^The phone can't reach the device/;
  await screen.findByText(reason);
  const { length } = line.requests;
  line.fault = () => new Promise((resolve) => setTimeout(resolve, 1000, 'cut'));
  await waitFor(() => expect(line.requests.length).toBeGreaterThan(length), { timeout: 10000 });
  screen.getByText(reason);
  line.mend();
  await waitFor(() => expect(mockOpened).toHaveBeenCalled(), { timeout: 15000 });
}, 30000);

const LONG = { timeout: 10000 };

test('cancelling the question for the password closes the page without an error', async () => {
  const network = await onSite(sim, 'maplestreet001');
  Object.assign(network, { kestroPassword: undefined, kestroUserToken: undefined });
  const params = { network, localOnly: true, fromNimbo: false };
  show(<NetInfoDetailTabsLocal route={{ key: 'b', name: 'NetInfoDetailTabsLocal', params }} />);
  await waitFor(() => expect(overlays.list()).toHaveLength(1), LONG);
  const { entry } = overlays.list()[0] ?? {};
  if (entry?.kind === 'password') entry.answer(undefined);
  await waitFor(() => expect(mockLeft).toHaveBeenCalledTimes(1), LONG);
  expect(screen.queryByText('The main device was not reached')).toBeNull();
}, 30000);
