import { render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { store } from '#/core/store/store';
import { OverlayHost } from '../overlay/OverlayHost';
import { ImgShowCommon } from './ImgShowCommon';

test('a viewer that waits for its pictures begins with the one that was asked for', () => {
  const viewer = (...pictures: string[]) => (
    <Provider store={store}>
      <OverlayHost>
        <ImgShowCommon visible imgUrlArray={pictures} extendParams={{ index: 1 }} />
      </OverlayHost>
    </Provider>
  );
  const { rerender } = render(viewer());
  expect(screen.getByText('LOADING')).toBeTruthy();
  rerender(viewer('https://a.example/1.png', 'https://a.example/2.png'));
  expect(screen.getByText('2 / 2')).toBeTruthy();
});
