import { render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { OverlayHost } from '../overlay/OverlayHost';
import { MultiGatewayHandle } from './MultiGatewayHandle';

const device = (productType: string, onlineStatus: string) =>
  ({ serialNumber: productType, productType, productClass: productType, onlineStatus }) as DeviceRecord;

test('an online gateway gets no advice while the other one is offline', () => {
  const replaced = [device('VUX', 'OFF'), device('ZOQ', 'ON')];
  const sheet = (deviceList: DeviceRecord[]) => (
    <OverlayHost>
      <MultiGatewayHandle visible deviceList={deviceList} />
    </OverlayHost>
  );
  const { rerender } = render(sheet(replaced));
  const shown = (...keys: string[]) => keys.map((key) => !!screen.queryByText(I18n.t(key)));
  const keys = ['common.offline', 'mixScene.offlineGateway', 'mixScene.stays', 'mixScene.makeController'];
  expect(shown(...keys)).toEqual([true, true, false, false]);
  rerender(sheet([device('VUX', 'ON'), device('ZOQ', 'ON')]));
  expect(shown(...keys)).toEqual([false, false, true, true]);
});
