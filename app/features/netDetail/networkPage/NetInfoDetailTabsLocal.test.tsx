import { screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { noteSentAway } from '#/model/devices/sentAway';
import { onSite } from '#/model/signIn.fixture';
import { useScreenOnSite } from '../screenOnSite.fixture';
import NetInfoDetailTabsLocal from './NetInfoDetailTabsLocal';

const mockOpened = jest.fn(() => null);
const mockLeft = jest.fn();
const mockReplace = jest.fn();
jest.mock('./NetworkPage', () => ({ NetworkPage: () => mockOpened(), leavePage: () => mockLeft() }));
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  replace: (page: string) => mockReplace(page),
}));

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

test.each([
  ['the list', undefined, []],
  ['the page through the cloud, where he has pressed a tool', 'networkReset', ['NetInfoDetailTabs']],
])(
  'a user who cancels the question for the password gets back to %s, without an error',
  async (_, tool, pages) => {
    mockLeft.mockClear();
    const network = await onSite(sim, 'maplestreet001');
    Object.assign(network, { kestroPassword: undefined, kestroUserToken: undefined });
    const params = { network, localOnly: true, fromNimbo: false, tool };
    show(<NetInfoDetailTabsLocal route={{ key: `b ${tool}`, name: 'NetInfoDetailTabsLocal', params }} />);
    await waitFor(() => expect(overlays.list()).toHaveLength(1), LONG);
    overlays.cancelQuestions();
    await waitFor(() => expect([...mockLeft.mock.calls, ...mockReplace.mock.calls]).toHaveLength(1), LONG);
    expect(mockReplace.mock.calls.map(([page]) => page)).toEqual(pages);
    expect(screen.queryByText('The main device was not reached')).toBeNull();
  },
  30000,
);
