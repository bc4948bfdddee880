import { render } from '@testing-library/react-native';
import { PartsInFront } from '#/core/inFront';
import { overlays } from '#/core/overlays';
import { GoneDevice } from './GoneDevice';

test.each([
  ['cancels the questions about a device that is gone', true, 0],
  ['leaves the questions of another page that covers it', false, 1],
])('the page of a device %s', (_, isFocused, remainingQuestions) => {
  const buttons = [
    { text: 'Cancel', style: 'cancel' as const },
    { text: 'Restart', onPress: () => {} },
  ];
  const question = overlays.show({ kind: 'alert', title: 'Restart Core switch?', message: '', buttons });
  render(
    <PartsInFront isFocused={isFocused}>
      <GoneDevice />
    </PartsInFront>,
  );
  expect(overlays.list()).toHaveLength(remainingQuestions);
  question.close();
});
