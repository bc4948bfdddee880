/*
 * Presses through `WaySheet` to a grade in Spanish and in English, and expects `navigate` to get
 * the same Chinese grade both times.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { navigate } from '#/core/navigation';
import { I18n, setLanguage } from '#/core/text/I18n';
import { schemeScenes } from './schemeScenes';
import { WaySheet } from './WaySheet';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));
// Renders the content directly with a `close` that does nothing, so the options can be pressed
// without a real sheet.
jest.mock('#/components/overlay/ModalSheet', () => ({
  ModalSheet: ({ children }: { children: (close: () => void) => unknown }) => children(() => {}),
}));

test('the cloud gets the same name of a ready-made quote in every language', async () => {
  for (const language of ['es', 'en']) {
    await setLanguage(language);
    const { unmount } = render(<WaySheet scene={schemeScenes[0]} onClosed={() => {}} />);
    fireEvent.press(screen.getByText(I18n.t('makeSchemes.template')));
    fireEvent.press(screen.getByText(I18n.t('makeSchemes.grades.budget')));
    expect(navigate).toHaveBeenLastCalledWith('MSNameInput', expect.objectContaining({ grade: '经济型酒店' }));
    // The next round must begin with the ways again, not with the grades.
    unmount();
  }
});
