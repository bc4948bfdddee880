import { fireEvent, render, screen } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { typesFor } from './codeTarget';
import ScanQrCode from './ScanQrCode';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useNavigation: () => ({ isFocused: () => true }),
}));

useSimulator();

test('a user who scans a device without being signed in is asked to sign in', async () => {
  render(
    <OverlayHost>
      <ScanQrCode />
    </OverlayHost>,
  );
  const camera = await screen.findByLabelText('Text of a QR code');
  fireEvent.changeText(camera, 'KIV24;SN:G1SCANNED0001;MAC:0E8C40000001');
  fireEvent(camera, 'submitEditing');
  expect(await screen.findByText(I18n.t('scanQrCode.tips1'))).toBeTruthy();
});

test('a model that the phone does not know yet is looked up', async () => {
  await signIn();
  store.dispatch(appActions.setNimboAllDeviceTypeMap({ KIV60: { deviceModel: 'KIV60' } }));
  expect(await typesFor('KIV24;SN:G1SCANNED0001;MAC:0E8C40000001')).toMatchObject({ KIV24: {}, KIV60: {} });
});
