import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { noDevice } from './NewDevice';
import ScanCreateNewNet from './ScanCreateNewNet';
import { checkProjectName } from './startProject';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
let mockBegun: Partial<NetworkRecord> | undefined;
let mockFail = () => {};
jest.mock('./startProject', () => ({
  findUnfinishedProject: () => mockBegun,
  checkProjectName: jest.fn(() => ({ success: true })),
  startProject: () => {
    mockBegun = { networkName: 'Kiosk_1', nimboGroupId: 1 };
    return new Promise((_, reject) => {
      mockFail = () => reject(new Error('busy'));
    });
  },
}));

test('a retry continues the project under the name that the cloud has given it', async () => {
  const params = { ...noDevice, activeTab: 0 as const };
  render(<ScanCreateNewNet route={{ key: 'begin', name: 'ScanCreateNewNet', params }} />);
  const name = () => screen.getByLabelText(new RegExp(I18n.t('createNet2.projName')));
  fireEvent.changeText(name(), 'Kiosk');
  fireEvent.press(screen.getByText(I18n.t('netBridgeMng.create')));
  expect(screen.queryByText(I18n.t('addDevice.goesOn'))).toBeNull();
  await act(async () => mockFail());
  expect(name().props.value).toBe('Kiosk_1');
  fireEvent.press(screen.getByText(I18n.t('common.retry')));
  expect(jest.mocked(checkProjectName).mock.lastCall?.[1]).toBe('Kiosk_1');
  await act(async () => mockFail());
});
