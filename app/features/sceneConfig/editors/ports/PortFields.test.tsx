/*
 * Renders the fields for television on a read-only screen, to check what a user who may only look
 * can open and when he reads about hidden ports. `navigate` is a mock, so a press leaves a record
 * of the page and its parameters and opens nothing.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { IptvItem, SelectedDevice } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { TvFields } from '../applications/TvFields';
import type { PortMarks } from './portChoice';
import { usePorts } from './usePorts';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));

const network = { lnid: 'hotel' } as NetworkRecord;
const gateway = { serialNumber: 'G1', productClass: 'VU32' } as DeviceRecord;
/**
 * Has only the fields that these tests need, hence the cast.
 */
const item = { keyId: 9, workName: 'TV', vlan: '30', kivSelected: ['A1'], devSelected: [] } as unknown as IptvItem;

type Props = { usesGateway?: boolean; marks?: Partial<PortMarks>; devSelected?: SelectedDevice[] };

/**
 * Gives `usePorts` the component it needs as a hook, and connects it to the fields as an editor
 * does.
 */
function Television({ usesGateway = false, marks = {}, devSelected = [] }: Props) {
  const ports = usePorts({ ...item, devSelected }, marks);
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

// With a gateway the row for access points is pressed, without one the row for devices. Both must
// still open their page, but pass `isReadOnly` on to it.
test.each([
  ['Access points with a box', 'KivSelectPage', true],
  ['Devices', 'PageSelectDev', false],
])('%s: users who may only look see which are chosen', (title, page, usesGateway) => {
  render(<Television usesGateway={usesGateway} />);
  fireEvent.press(screen.getByText(title));
  expect(navigate).toHaveBeenLastCalledWith(page, expect.objectContaining({ isReadOnly: true }));
});

test('the user reads why a switch that is offline shows no ports', () => {
  // S1 is listed, though without ports, so choosing it brings no notice. S2 is missing from the
  // list, and its ports can't be shown.
  const marks = { loqDevList: [{ serialNumber: 'S1', loqPortsList: [] }] };
  const text = I18n.t('pageSceneLineNetItem.offlinePorts');
  const { rerender } = render(<Television marks={marks} devSelected={[{ serialNumber: 'S1' }]} />);
  expect(screen.queryByText(text)).toBeNull();
  rerender(<Television marks={marks} devSelected={[{ serialNumber: 'S2' }]} />);
  expect(screen.getByText(text)).toBeTruthy();
});
