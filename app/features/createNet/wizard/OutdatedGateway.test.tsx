import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import type { NetworkData } from '#/model/create/types';
import { OutdatedGateway } from './OutdatedGateway';

const opened: unknown[][] = [];
const mockOpen = (...route: unknown[]) => opened.push(route);
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...route: unknown[]) => mockOpen(...route),
}));
jest.mock('#/features/upgrade/local/firmwareCatalogue', () => ({
  ...jest.requireActual('#/features/upgrade/local/firmwareCatalogue'),
  findUpgrade: jest.fn(async () => ({ target: { devType: 'VU50', existFirmwareFile: false } })),
}));

test('the search for devices begins anew once the gateway has its firmware', async () => {
  const network = { gwLayerDevices: [{ serialNumber: 'G1', productClass: 'VU50' }] } as NetworkData;
  render(<OutdatedGateway network={network} ssidName="@Tolvar-m1" reason="" onRetry={() => {}} />);
  fireEvent.press(screen.getByText(I18n.t('createNet2.gotoUpdate')));
  await waitFor(() => expect(opened).toMatchObject([['UpgradeLocalIng', { isCreateNet: true }]]));
});
