import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { IntlForm } from './IntlForm';
import { changeCompany } from './saveCompany';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => undefined }));
jest.mock('../membership', () => ({
  ...jest.requireActual('../membership'),
  getMembership: () => ({
    team: { teamName: 'Berg', cityCode: 'Germany', companyPhone: '030 / 123 4567' },
    teamMember: { teamId: 1 },
  }),
}));
jest.mock('./saveCompany', () => ({ changeCompany: jest.fn() }));
jest.mock('#/features/account', () => ({ useCountryTitle: () => 'Germany' }));

test('a company can get another name even if its phone number breaks the rule', async () => {
  render(<IntlForm route={{ key: 'company', name: 'StaffCompanyCreate', params: undefined }} />);
  fireEvent.changeText(screen.getByLabelText(new RegExp(I18n.t('staffCompany.companyTitle'))), 'Berg & Co');
  await act(async () => fireEvent.press(screen.getByText(I18n.t('staffCompany.sureModify'))));
  expect(changeCompany).toHaveBeenCalledWith({ teamName: 'Berg & Co' });
});
