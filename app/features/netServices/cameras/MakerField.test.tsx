/*
 * Walks through the maker field as a user would: open the list, pick the entry for others, then
 * type a name. The list of makers and the sending of names are mocked, so that the result depends
 * only on the field and its dialogs.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { I18n } from '#/core/text/I18n';
import { MakerField } from './MakerField';

jest.mock('./useMakers', () => ({ useMakers: () => ({ data: { makers: [{ id: 7, name: 'Velwick' }] } }) }));
jest.mock('./sendVendorOpinion', () => ({ MAX_OPINION_LENGTH: 64, sendVendorOpinion: () => {} }));

const ok = () => fireEvent.press(screen.getByText('OK'));

test('a maker that is not listed needs a name, and takes the place of the one that was chosen', () => {
  const onChange = jest.fn();
  render(
    <OverlayHost>
      <MakerField maker={7} disabled={false} onChange={onChange} />
    </OverlayHost>,
  );
  fireEvent.press(screen.getByText('Velwick'));
  fireEvent.press(screen.getByText(I18n.t('ipc.others')));
  ok();
  // The first press confirms the entry in the list and opens the name dialog; this one submits the
  // dialog while it is still empty, which must give an error.
  ok();
  expect(screen.getByText(I18n.t('ipc.inputStaName'))).toBeTruthy();
  fireEvent.changeText(screen.getByDisplayValue(''), 'Quillon');
  ok();
  // Exactly one call: neither the choice in the list nor the empty name reported anything, and the
  // typed name itself isn't passed on.
  expect(onChange.mock.calls).toEqual([['']]);
});
