import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useWayBack } from '#/components/screen/useWayBack';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { IntlForm } from './IntlForm';
import { changeCompany } from './saveCompany';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: jest.fn() }));
jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));
jest.mock('../membership', () => ({
  ...jest.requireActual('../membership'),
  getMembership: () => ({
    team: { teamName: 'Berg', cityCode: 'Germany', companyPhone: '030 / 123 4567' },
    teamMember: { teamId: 1 },
  }),
}));
jest.mock('./saveCompany', () => ({ changeCompany: jest.fn() }));
jest.mock('#/features/account', () => ({ useCountryTitle: () => 'Germany' }));

const route = { key: 'company', name: 'StaffCompanyCreate', params: undefined } as const;

test('a company can get another name even if its phone number breaks the rule', async () => {
  render(<IntlForm route={route} />);
  fireEvent.changeText(screen.getByLabelText(new RegExp(I18n.t('staffCompany.companyTitle'))), 'Berg & Co');
  await act(async () => fireEvent.press(screen.getByText(I18n.t('staffCompany.sureModify'))));
  expect(changeCompany).toHaveBeenCalledWith({ teamName: 'Berg & Co' });
});

test('“Back” asks before another country is lost', () => {
  jest.mocked(navigate).mockImplementation((_, params) => {
    const { setCountry } = params as unknown as { setCountry: (country: { name: string }) => void };
    setCountry({ name: 'France' });
  });
  render(<IntlForm route={route} />);
  expect(useWayBack).toHaveBeenLastCalledWith(route, false);
  fireEvent.press(screen.getByText('Germany'));
  expect(useWayBack).toHaveBeenLastCalledWith(route, true);
});
