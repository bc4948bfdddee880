import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { memoControl } from './memoControl';

test('a control is drawn again only for a new look, and calls the latest function', () => {
  const onDraw = jest.fn();
  const Control = memoControl(({ text, onPress }: { text: string; marks?: string[]; onPress?: () => void }) => {
    onDraw(text, !!onPress);
    return <Text onPress={onPress}>{text}</Text>;
  });
  const calls: string[] = [];
  const { rerender } = render(<Control text="On" marks={['new']} onPress={() => calls.push('first')} />);
  rerender(<Control text="On" marks={['new']} onPress={() => calls.push('second')} />);
  fireEvent.press(screen.getByText('On'));
  expect(calls).toEqual(['second']);
  expect(onDraw).toHaveBeenCalledTimes(1);
  rerender(<Control text="On" marks={['old']} onPress={() => {}} />);
  rerender(<Control text="Off" marks={['old']} />);
  expect(onDraw.mock.calls).toEqual([
    ['On', true],
    ['On', true],
    ['Off', false],
  ]);
});
