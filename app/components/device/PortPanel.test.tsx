/*
 * Checks that PortPanel ignores a layout of zero width but still follows real ones, by comparing
 * the drawn trees.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';
import { PortPanel } from './PortPanel';

test('ports keep their size while another screen covers them', () => {
  const ports = Array.from({ length: 8 }, (_, index) => ({ name: `${index + 1}`, state: 'fast' as const }));
  render(<PortPanel rows={[ports]} />);
  const setWidth = (width: number) =>
    fireEvent(screen.UNSAFE_getByType(ScrollView), 'layout', { nativeEvent: { layout: { width, height: width } } });
  setWidth(330);
  const drawnPorts = screen.toJSON();
  setWidth(0);
  expect(screen.toJSON()).toEqual(drawnPorts);
  // Without this step, a panel that ignored every layout would pass too. Eight ports get size 37
  // at 330 and 26 at 240.
  setWidth(240);
  expect(screen.toJSON()).not.toEqual(drawnPorts);
});
