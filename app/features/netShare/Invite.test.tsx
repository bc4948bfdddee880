/*
 * Checks that the invitation page keeps the chosen right while its request is under way, with the
 * cloud, the header and the band replaced by mocks.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { Invite } from './Invite';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/model/cloud/atCloud');
jest.mock('./BrandBand', () => ({ BrandBand: () => null }));

test('the rights of an invitation can’t be changed while it is being made', async () => {
  let answer = (_: object) => {};
  jest.mocked(atCloud).mockReturnValueOnce(
    new Promise((resolve) => {
      // Hands the promise's `resolve` out to the test, which can so press another right before the
      // cloud answers.
      answer = resolve;
    }),
  );
  render(<Invite network={{ lnid: 'office', networkName: 'Office' }} title="" isIntl />);
  await act(async () => fireEvent.press(screen.getByText(I18n.t('netShare.managedImmediately'))));
  fireEvent.press(screen.getByText(I18n.t('netShare.look')));
  await act(async () => answer({ shareCode: 'abc' }));
  // The page draws the receivers first and the rights after them, so the last checked radio is the
  // chosen right.
  const chosen = screen.getAllByRole('radio', { checked: true }).at(-1);
  expect(chosen).toHaveTextContent(new RegExp(I18n.t('netShare.manage')));
});
