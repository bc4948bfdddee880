import { fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { store } from '#/core/store/store';
import { requestPermission } from '#/platform/phone';
import { OverlayHost } from '../overlay/OverlayHost';
import { ImgShowCommon } from './ImgShowCommon';

jest.mock('#/platform/phone', () => ({
  ...jest.requireActual('#/platform/phone'),
  requestPermission: jest.fn(() => new Promise(() => {})),
}));

const viewer = (...pictures: string[]) => (
  <Provider store={store}>
    <OverlayHost>
      <ImgShowCommon visible imgUrlArray={pictures} extendParams={{ index: 1 }} />
    </OverlayHost>
  </Provider>
);

test('a viewer that gets its pictures late begins with the requested one', () => {
  const { rerender } = render(viewer());
  expect(screen.getByText('LOADING')).toBeTruthy();
  rerender(viewer('https://a.example/1.png', 'https://a.example/2.png'));
  expect(screen.getByText('2 / 2')).toBeTruthy();
});

test('a picture that is being saved is not saved once more', () => {
  render(viewer('https://a.example/1.png'));
  fireEvent.press(screen.getByText('Save'));
  fireEvent.press(screen.getByText('Save'));
  expect(requestPermission).toHaveBeenCalledTimes(1);
});
