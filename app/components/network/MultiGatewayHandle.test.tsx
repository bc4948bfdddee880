import { render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { OverlayHost } from '../overlay/OverlayHost';
import { MultiGatewayHandle } from './MultiGatewayHandle';

const device = (productType: string, onlineStatus: string) =>
  ({ serialNumber: productType, productType, productClass: productType, onlineStatus }) as DeviceRecord;

test('an online gateway gets no advice while the other one is offline', () => {
  const offlineAndOnline = [device('VUX', 'OFF'), device('ZOQ', 'ON')];
  const sheet = (deviceList: DeviceRecord[]) => (
    <OverlayHost>
      <MultiGatewayHandle visible deviceList={deviceList} />
    </OverlayHost>
  );
  const { rerender } = render(sheet(offlineAndOnline));
  const areVisible = (...keys: string[]) => keys.map((key) => !!screen.queryByText(I18n.t(key)));
  const keys = ['common.offline', 'mixScene.offlineGateway', 'mixScene.stays', 'mixScene.makeController'];
  expect(areVisible(...keys)).toEqual([true, true, false, false]);
  rerender(sheet([device('VUX', 'ON'), device('ZOQ', 'ON')]));
  expect(areVisible(...keys)).toEqual([false, false, true, true]);
});
