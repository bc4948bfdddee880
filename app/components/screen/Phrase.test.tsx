import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { Phrase } from './Phrase';

test.each([
  [1, '1 device found'],
  [4, '4 devices found'],
])('a word takes the form that goes with a marked number: %p', (count, text) => {
  render(
    <Text testID="phrase">
      <Phrase text="createNet3.detect" params={{ count }} marks={{ count: { fontWeight: '700' } }} />
    </Text>,
  );
  expect(screen.getByTestId('phrase')).toHaveTextContent(text);
});
