import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import IpManageBatchRemark from './IpManageBatchRemark';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => undefined }));
type List = { data: unknown[]; renderRow: (line: unknown) => unknown };
jest.mock('#/components/screen/LongRows', () => ({ LongRows: ({ data, renderRow }: List) => renderRow(data[0]) }));

const mockName = jest.fn();
jest.mock('./nameAddresses', () => ({
  ...jest.requireActual('./nameAddresses'),
  nameAddresses: async (_network: unknown, namings: { name: string }[]) => mockName(namings.map(({ name }) => name)),
}));

test('a name that was sent without an answer can be changed back', async () => {
  const shown = jest.spyOn(overlays, 'show').mockImplementation();
  const staList = [{ mac: '02:00:00:00:00:01', clientAlias: 'Desk' }];
  const params = {
    network: { lnid: 'office' },
    fromNimbo: true,
    ipGroupType: 'static',
    staIplist: [{ ip: '192.168.1.2', staList }],
    allStaType: [],
    reloadFunc: () => {},
  } as never;
  render(<IpManageBatchRemark route={{ key: 'a', name: 'IpManageBatchRemark', params }} />);
  const failToName = async (before: string, name: string) => {
    mockName.mockReset().mockRejectedValue(new Error('Nobody answers.'));
    shown.mockClear();
    fireEvent.changeText(screen.getByDisplayValue(before), name);
    fireEvent.press(screen.getByText('Save'));
    await waitFor(() => expect(shown).toHaveBeenCalled());
    expect(mockName).toHaveBeenCalledWith([name]);
  };
  await failToName('Desk', 'Till');
  await failToName('Till', 'Desk');
});
