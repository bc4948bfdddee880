import { fireEvent, render, screen } from '@testing-library/react-native';
import * as navigation from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { defaultWireItem } from '#/model/scene/config/sceneDefaults';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { EditorScreen } from './EditorScreen';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => () => {} }));

const wifi = {
  ...defaultWireItem,
  ...{ key: 'bar', isOpen: true, vlan: '20', workName: 'Bar' },
  ipRange: { ...defaultWireItem.ipRange, ipaddr: '192.168.20.1' },
  wireCfg: { wlanId: 3, ssidName: 'Bar', ssidPassword: '' },
};
const otherWifi = { ...wifi, key: 'pool', workName: 'Pool', wireCfg: { ...wifi.wireCfg, wlanId: 4, ssidName: 'Pool' } };

const network = { lnid: 'office' } as NetworkRecord;

test.each([
  ['the network has it so already', wifi, true],
  ['it exists only in the plan', undefined, false],
  ['it has had another VLAN', { ...wifi, vlan: '30' }, false],
])('a Wi-Fi in the VLAN of another one can be saved only if the network has it so: %s', (_, before, isSaved) => {
  jest.spyOn(navigation, 'back').mockReturnValue();
  const onSave = jest.fn();
  const params = { network, fromNimbo: true, isEdit: true, initState: wifi, before, allItemList: [wifi, otherWifi] };
  render(
    <EditorScreen route={{ key: 'editor', params }} item={wifi} title="" canDelete={false} options={{}} onSave={onSave}>
      {null}
    </EditorScreen>,
  );
  fireEvent.press(screen.getByText(I18n.t('pageSceneWirelessItem.saveSetting')));
  expect(onSave).toHaveBeenCalledTimes(isSaved ? 1 : 0);
});

test('a Wi-Fi that has left its VLAN to another one gets addresses of its own before they are checked', () => {
  const asksFirst = jest.fn(() => true);
  const item = { ...wifi, vlan: '77' };
  const params = { network, fromNimbo: true, isEdit: true, initState: wifi, before: wifi, allItemList: [otherWifi] };
  render(
    <EditorScreen
      {...{ route: { key: 'editor', params }, item, asksFirst }}
      {...{ title: '', canDelete: false, options: {}, onSave: jest.fn() }}
    >
      {null}
    </EditorScreen>,
  );
  fireEvent.press(screen.getByText(I18n.t('pageSceneWirelessItem.saveSetting')));
  expect(asksFirst).toHaveBeenCalled();
});
