/*
 * Plays through the questionnaire against simulated accounts: sign in, answer, save, and open it
 * again. The steps build on each other, since the same account and query cache serve the whole
 * test. The save button shows after each step whether the answers suffice.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import type { ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { nimboPost } from '#/services/cloud/transport';
import { useSimulator } from '#/testing/simulator';
import AddUserProfile from './AddUserProfile';
import { isProfileWanted } from './profileInvitation';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
// Everything but `useNavigation` stays real; the page is rendered without a navigator.
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useNavigation: () => ({ setParams: () => {} }),
}));

const sim = useSimulator();
const account = 'installer@example.com';
afterAll(() => queryClient.clear());

/**
 * Waits for the questionnaire's text, so that presses don't come before the questions.
 */
const open = async () => {
  const page = render(
    <QueryClientProvider client={queryClient}>
      <OverlayHost>
        <AddUserProfile {...({ route: { key: 'profile' } } as ScreenProps<'AddUserProfile'>)} />
      </OverlayHost>
    </QueryClientProvider>,
  );
  await screen.findByText('Tell us about your work');
  return page;
};
/**
 * Presses in the given order, which matters: "Choose" must open the list before its entry can be
 * found.
 */
const press = (...texts: string[]) => {
  for (const text of texts) fireEvent.press(screen.getByText(text));
};
const canSave = () => !screen.getByRole('button', { name: 'Save' }).props.accessibilityState?.disabled;

test('a profile can be saved when each question that applies is answered, and comes back as it was given', async () => {
  store.dispatch(appActions.setNimboAuth(await nimboPost('/login/password', { account, password: 'Network-2026' })));
  const me = sim.world.accounts.find((otherAccount) => otherAccount.account === account);
  // A function, so that each call reads the account's present answers.
  const saved = () => me?.documents.profileAnswers;
  // Without earlier answers the profile is wanted.
  if (me) me.documents.profileAnswers = undefined;
  expect(await isProfileWanted(account)).toBe(true);
  const page = await open();
  press('I install networks', 'Only for my own company');
  expect(screen.queryByText('Where do you build?')).toBeNull();

  // The first entry of a list is an answer like the others.
  press('Choose', 'Up to 10');
  // The name is still missing.
  expect(canSave()).toBe(false);
  fireEvent.changeText(screen.getByLabelText('Its name'), 'Brightline');
  expect(canSave()).toBe(true);

  // Another answer brings its question back; a deselected option doesn't count.
  press('For customers');
  expect(canSave()).toBe(false);
  // Each option is pressed twice, which leaves an empty choice.
  press('Schools', 'Hotels', 'Schools', 'Hotels');
  expect(canSave()).toBe(false);
  press('Schools', 'Hotels');
  expect(canSave()).toBe(true);

  press('Save');
  // Options count from 1 and keep the order of the presses: Schools is 3, Hotels 1. The last entry
  // is a group, with null for its unanswered optional question.
  await waitFor(() => expect(saved()).toEqual([1, 1, [3, 1], 1, ['Brightline', null]]));
  expect(await isProfileWanted(account)).toBe(false);
  await act(async () => page.unmount());

  // First from the phone's cache, then from the cloud.
  for (const prepare of [() => {}, () => queryClient.clear()]) {
    // The first round finds the answers that saving put into the cache; the second has to read
    // them again.
    prepare();
    const again = await open();
    expect(screen.getByText('Up to 10')).toBeTruthy();
    expect(screen.getByLabelText('Its name').props.value).toBe('Brightline');
    expect(canSave()).toBe(true);
    await act(async () => again.unmount());
  }
});
