import { render, screen } from '@testing-library/react-native';
import type { DevicePage } from '#/features/devDetail';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import FindMeshDevice from './FindMeshDevice';

const mockSwitches: DevicePage[] = [];
jest.mock('#/features/devDetail', () => ({
  MeshSwitch: ({ page }: { page: DevicePage }) => void mockSwitches.push(page),
}));
jest.mock('./useMeshSearch', () => ({ useMeshSearch: () => ({ foundRouters: [], isSearching: false }) }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

test('if no new router is found, the home’s own can be told to let others join', () => {
  const main = { serialNumber: 'A' };
  const network = { lnid: 'home', masterList: [main] } as unknown as NetworkRecord;
  render(<FindMeshDevice route={{ params: { network } } as never} />);
  expect(screen.getByText('No new router was found')).toBeTruthy();
  expect(mockSwitches).toMatchObject([{ item: main }]);
});
