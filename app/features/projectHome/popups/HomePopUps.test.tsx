import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
import { exitApp } from '#/platform/phone';
import * as agreements from '#/services/cloud/agreements';
import { useSimulator } from '#/testing/simulator';
import { HomePopUps } from './HomePopUps';

const sim = useSimulator();
jest.mock('#/core/inFront', () => ({ ...jest.requireActual('#/core/inFront'), useIsInFront: () => true }));
jest.mock('./UpdateOffer', () => () => null);
jest.mock('#/platform/phone', () => ({
  ...jest.requireActual('#/platform/phone'),
  platformName: 'ios',
  exitApp: jest.fn(),
}));

const INSTALLER = 'installer@example.com';
const documentsOf = (account: string) =>
  sim.world.accounts.find((otherAccount) => otherAccount.account === account)?.documents ?? {};

const open = () =>
  render(
    <Provider store={store}>
      <OverlayHost>
        <HomePopUps />
      </OverlayHost>
    </Provider>,
  );

beforeEach(() => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
});

test('a user is asked about his work only after he has activated his account', async () => {
  documentsOf(INSTALLER).profileAnswers = undefined;
  await signIn(INSTALLER);
  const setActivated = (isActivate: boolean) =>
    act(async () => {
      const login = store.getState().app.nimboAuth;
      if (login) store.dispatch(appActions.setNimboAuth({ ...login, isActivate }));
    });
  await setActivated(false);
  open();
  const question = 'Tell us about your work';
  await expect(screen.findByText(question, {}, { timeout: 2000 })).rejects.toThrow();
  await setActivated(true);
  await screen.findByText(question);
});

test('the agreement opens once its text is read or can’t be, and stays until the user has agreed', async () => {
  documentsOf(INSTALLER).agreed = false;
  await signIn(INSTALLER);
  const failure = { success: false, code: 5, msg: 'busy' } as const;
  let answer = (_: Awaited<ReturnType<typeof agreements.getUserAgreementContent>>) => {};
  const read = jest.spyOn(agreements, 'getUserAgreementContent').mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  open();
  await waitFor(() => expect(read).toHaveBeenCalled());
  await expect(screen.findByText('Disagree')).rejects.toThrow();
  await act(async () => answer(failure));
  const error = 'The text of the agreement could not be read.';
  await screen.findByText(error);
  for (const nextAnswer of [failure, undefined]) {
    fireEvent.press(await screen.findByText('Try again'));
    await screen.findByText('Loading');
    // The dialog stays below.
    screen.getByText(error, { includeHiddenElements: true });
    if (nextAnswer) await act(async () => answer(nextAnswer));
  }
  await act(async () => answer({ success: true, code: 0, msg: '', data: { content: 'Be fair.', version: '7' } }));
  await screen.findByText('Be fair.');
  expect(screen.queryByText(error)).toBeNull();
  fireEvent.press(await screen.findByText('Agree'));
  await waitFor(() => expect(screen.queryByText('Disagree')).not.toBeOnTheScreen());
  expect(documentsOf(INSTALLER).agreed).toBeTruthy();
  read.mockRestore();
});

test('an iPhone that can’t quit signs a user who refuses the agreement out only if he says so', async () => {
  documentsOf(INSTALLER).agreed = false;
  await signIn(INSTALLER);
  const dispatch = jest.spyOn(store, 'dispatch');
  open();
  const answer = async (name: string) => {
    fireEvent.press(await screen.findByRole('button', { name }));
    await act(async () => {});
  };
  await answer('Disagree');
  expect(exitApp).toHaveBeenCalled();
  await answer('Stay');
  expect(dispatch).not.toHaveBeenCalledWith(appActions.logout());
  await answer('Disagree');
  await answer('Sign out');
  expect(dispatch).toHaveBeenCalledWith(appActions.logout());
});
