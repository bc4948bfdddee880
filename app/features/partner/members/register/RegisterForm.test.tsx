/*
 * Checks that choosing a country counts as a change that "Back" must ask about, though no text
 * field was touched. Header, navigation and the reading of distributors are replaced, and the
 * arguments of the mocked `useWayBack` show whether it would ask.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useWayBack } from '#/components/screen/useWayBack';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getVadAll } from '../../accounts/partnerCalls';
import { RegisterForm } from './RegisterForm';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: jest.fn() }));
jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));
jest.mock('../../accounts/partnerCalls', () => ({
  ...jest.requireActual('../../accounts/partnerCalls'),
  getVadAll: jest.fn(),
}));

test('“Back” asks before the chosen distributor is lost', async () => {
  jest.mocked(getVadAll).mockResolvedValue({
    success: true,
    msg: '',
    data: [{ companyCode: 'N1', companyName: 'North Supplies' }],
  });
  // Plays the part of the country list: it opens nothing and chooses France at once.
  jest.mocked(navigate).mockImplementation((_, params) => {
    const { setCountry } = params as unknown as { setCountry: (country: { name: string; code: string }) => void };
    setCountry({ name: 'France', code: 'FR' });
  });
  const route = { key: 'application' };
  // With no country chosen, the country's field is the only one with the text "choose", so
  // `getByText` below finds exactly one.
  render(<RegisterForm route={route} account="a@example.com" firstDistributor={{ vads: [] }} />);
  expect(useWayBack).toHaveBeenLastCalledWith(route, false, undefined);
  // The async `act` lets the distributors' read settle before the check.
  await act(async () => fireEvent.press(screen.getByText(I18n.t('common.choose'))));
  // The joined codes were ",," at first and now begin with "FR", which is enough to make the form
  // changed.
  expect(useWayBack).toHaveBeenLastCalledWith(route, true, undefined);
});
