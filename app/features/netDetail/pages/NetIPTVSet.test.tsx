/*
 * Cuts the connection just before a save and unmounts the page at once, then expects exactly one
 * alert to be shown all the same.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { onSite } from '#/model/signIn.fixture';
import { useScreenOnSite } from '../screenOnSite.fixture';
import NetIPTVSet from './NetIPTVSet';

const { sim, line, show } = useScreenOnSite();

test('the user reads that a save has failed, even after leaving the page', async () => {
  const network = await onSite(sim, 'maplestreet001');
  const shown = jest.spyOn(overlays, 'show').mockImplementation();
  const page = show(<NetIPTVSet route={{ key: 'a', name: 'NetIPTVSet', params: { network } }} />);
  const save = await screen.findByText('Save');
  // Set only after Save has appeared: the form needs a successful read first.
  line.fault = () => 'cut';
  fireEvent.press(save);
  page.unmount();
  await waitFor(() => expect(shown.mock.calls).toMatchObject([[{ kind: 'alert', title: 'Not saved' }]]));
});
