/*
 * Renders the member page as an owner sees it and works its role sheet by pressing the visible
 * texts. The write to the cloud is a mock, so the roles are read from the calls that reach
 * changeMember.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { Employee, Manager } from '#/core/helpers/roles';
import { I18n } from '#/core/text/I18n';
import { _identityName } from '../roleLabels';
import StaffDetail from './StaffDetail';
import { changeMember } from './staff';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
// Drops its content while closed, so each opening mounts the choice afresh, starting from the
// member's role.
jest.mock('#/components/overlay/ModalSheet', () => ({
  ModalSheet: ({ isOpen, children }: { isOpen: boolean; children: unknown }) => (isOpen ? children : null),
}));
jest.mock('../membership', () => ({
  ...jest.requireActual('../membership'),
  useMembership: () => ({ teamMember: { userId: 1, teamRole: 'Owner' } }),
}));
jest.mock('./staff', () => ({
  ...jest.requireActual('./staff'),
  // Without `data` the page shows the member from the route, and not the notice that he has left.
  useStaff: () => ({}),
  changeMember: jest.fn(),
}));

test('a role that was sent without an answer can be changed back', async () => {
  const tom = { userId: 7, fullName: 'Tom Berg', phone: 'tom@example.com', teamRole: Employee };
  render(<StaffDetail route={{ key: 'tom', name: 'staffDetail', params: { item: tom } }} />);
  const give = async (role: string) => {
    fireEvent.press(screen.getByText(I18n.t('staffCompany.staffPermitedit')));
    // The role's name can also stand in the row on the page. The sheet comes later in the tree, so
    // the last match is its chip.
    fireEvent.press(screen.getAllByText(_identityName(role)).at(-1));
    // The async `act` lets the promises started by the press settle before the next step.
    await act(async () => fireEvent.press(screen.getByText(I18n.t('common.confirm'))));
  };
  jest.mocked(changeMember).mockRejectedValueOnce(new Unanswered());
  await give(Employee);
  await give(Manager);
  await give(Employee);
  await give(Employee);
  expect(jest.mocked(changeMember).mock.calls.map(([, changes]) => changes.teamRole)).toEqual([Manager, Employee]);
});
