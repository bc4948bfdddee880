import { fireEvent, render, screen } from '@testing-library/react-native';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { TvFields } from '../applications/TvFields';
import { usePorts } from './usePorts';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));

const network = { lnid: 'hotel' } as NetworkRecord;
const gateway = { serialNumber: 'G1', productClass: 'VU32' } as DeviceRecord;
const item = { keyId: 9, workName: 'TV', vlan: '30', kivSelected: ['A1'], devSelected: [] } as unknown as IptvItem;

function Television({ usesGateway }: { usesGateway: boolean }) {
  const ports = usePorts(item, {});
  return (
    <Screen isReadOnly>
      <TvFields
        {...{ network, fromNimbo: true, item, ports, allItemList: [] }}
        gateway={usesGateway ? gateway : undefined}
        onChange={jest.fn()}
      />
    </Screen>
  );
}

test.each([
  ['Access points with a box', 'KivSelectPage', true],
  ['Devices', 'PageSelectDev', false],
])('%s: users who may only look see which are chosen', (title, page, usesGateway) => {
  render(<Television usesGateway={usesGateway} />);
  fireEvent.press(screen.getByText(title));
  expect(navigate).toHaveBeenLastCalledWith(page, expect.objectContaining({ isReadOnly: true }));
});
