import { fireEvent, render, screen } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { flatten, formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { DevDetailPortList } from './DevDetailPortList';
import { DevDetailSlotPortList } from './DevDetailSlotPortList';

const port = (order: number, fields: Partial<SwitchPort>): SwitchPort => ({
  port: order - 1,
  order,
  alias: `Gi${order}`,
  poeStatus: 'Off',
  ...fields,
});
const shown = (ports: SwitchPort[]) => flatten<ShownPort>(formateSwitchPortInfo([ports]).portArr);

const restartPort = jest.fn();
const onMoreDetail = jest.fn();
const onKindRight = jest.fn();
const page = { isSupportPoe: true, isLoq: true, online: 'ON', restartPort, onMoreDetail, onKindRight };
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
const names = () => screen.getAllByText(/^Port (\d|Gi)/).map(({ props }) => props.children);

test('ports can be sorted by their figures, until they are read again', () => {
  const ports = shown([port(1, { outBits: '9.5' }), port(2, { outBits: '--' }), port(3, { outBits: '100' })]);
  render(<DevDetailPortList {...page} portListArr={ports} />);
  expect(names()).toEqual(['Port 1']);
  press(/^Upload/);
  expect(names()).toEqual(['Port 3']);
  press('Show all ports');
  press(/^Upload/);
  expect(names()).toEqual(['Port 1', 'Port 3', 'Port 2']);
  press('Port order');
  expect(names()).toEqual(['Port 1', 'Port 2', 'Port 3']);
  expect(screen.queryByRole('button', { name: 'Port order' })).toBeNull();
  press(/^Upload/);
  screen.rerender(<DevDetailPortList {...page} portListArr={[...ports]} />);
  expect(names()).toEqual(['Port 1', 'Port 2', 'Port 3']);
});

test('a port opens its page, restarts its power and asks which device is connected', () => {
  const [camera] = shown([port(1, { needToCheck: true, typeAuto: 'CAMERA', status: 'Down' })]);
  if (!camera) throw new Error('no port');
  render(
    <OverlayHost>
      <DevDetailPortList {...page} portListArr={[camera]} />
    </OverlayHost>,
  );
  press(/^Restart PoE/);
  expect(restartPort).toHaveBeenCalledWith(camera);
  fireEvent.press(screen.getByText('Port 1'));
  expect(onMoreDetail).toHaveBeenLastCalledWith(camera, false);
  press('Check the device kind');
  screen.getByText(/looks like: Camera/);
  press('Change');
  expect(onMoreDetail).toHaveBeenLastCalledWith(camera, true);
  press('Check the device kind');
  press("That's right");
  expect(onKindRight).toHaveBeenCalledWith(camera);
});

test('each slot lists its own ports, and those of an offline slot don’t open', () => {
  const ports = shown([port(1, { slot: 1, portName: 'Gi1/1' }), port(2, { slot: 2, portName: 'Gi2/1' })]);
  const slots = [
    { slot: '1', status: 'ON' },
    { slot: '2', status: 'OFF' },
    { slot: '3', status: 'NEVER_ONLINE' },
  ];
  render(<DevDetailSlotPortList {...page} portListArr={ports} portList={slots} />);
  onMoreDetail.mockClear();
  fireEvent.press(screen.getByText('Slot 2'));
  fireEvent.press(screen.getByText('Port 2/1'));
  expect(onMoreDetail).not.toHaveBeenCalled();
  fireEvent.press(screen.getByText('Slot 3'));
  screen.getByText('No ports in this slot');
});
