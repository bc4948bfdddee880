import { act, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { HomePopUps } from './HomePopUps';

const sim = useSimulator();
jest.mock('#/core/inFront', () => ({ ...jest.requireActual('#/core/inFront'), useIsInFront: () => true }));
jest.mock('./UpdateOffer', () => () => null);

test('a user is asked about his work only after he has activated his account', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  const account = 'installer@example.com';
  const documents = sim.world.accounts.find((otherAccount) => otherAccount.account === account)?.documents;
  if (documents) documents.profileAnswers = undefined;
  await signIn(account);
  const setActivated = (isActivate: boolean) =>
    act(async () => {
      const login = store.getState().app.nimboAuth;
      if (login) store.dispatch(appActions.setNimboAuth({ ...login, isActivate }));
    });
  await setActivated(false);
  render(
    <Provider store={store}>
      <OverlayHost>
        <HomePopUps />
      </OverlayHost>
    </Provider>,
  );
  const question = 'Tell us about your work';
  await expect(screen.findByText(question, {}, { timeout: 2000 })).rejects.toThrow();
  await setActivated(true);
  await screen.findByText(question);
});
