/*
 * Renders one frame and swaps its child between a plain page and one that calls `useWholeWindow`,
 * reading the width limit after each swap.
 */
import { render, screen } from '@testing-library/react-native';
import { StyleSheet, Text } from 'react-native';
import { useWholeWindow } from '../pageWidth';
import { Frame } from './Frame';

const Plain = () => <Text>page</Text>;

function Wide() {
  useWholeWindow();
  return <Text>page</Text>;
}

const maxWidth = () => StyleSheet.flatten(screen.root.props.style).maxWidth;

test('a page keeps to a column, unless it wants the whole window', () => {
  const { rerender } = render(
    <Frame>
      <Plain />
    </Frame>,
  );
  expect(maxWidth()).toBe(720);
  rerender(
    <Frame>
      <Wide />
    </Frame>,
  );
  // `Wide` has mounted inside the same frame, which lifts the limit; unmounting it below must
  // bring the limit back.
  expect(maxWidth()).toBeUndefined();
  rerender(
    <Frame>
      <Plain />
    </Frame>,
  );
  expect(maxWidth()).toBe(720);
});
