import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { queryClient } from '#/core/useRead';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { ApplicationForm } from './ApplicationForm';

useSimulator();

test.each([
  ['nobody', /email/i],
  ['Installer@example.com', /your own account/],
])('the error at the address %s stays until the address is changed', async (address, error) => {
  jest.spyOn(console, 'log').mockImplementation();
  await signIn();
  const posts = [{ workPostCode: 'Business', workPostName: 'Business' }];
  render(
    <QueryClientProvider client={queryClient}>
      <OverlayHost>
        <ApplicationForm role={{}} posts={posts} />
      </OverlayHost>
    </QueryClientProvider>,
  );
  const findErrors = () => screen.UNSAFE_queryAllByProps({ role: 'alert' });
  fireEvent.changeText(screen.getByLabelText('Manager account'), address);
  fireEvent.press(screen.getByText('Bind'));
  await screen.findByText(error);
  fireEvent.changeText(screen.getByLabelText('Reason'), 'Training');
  expect(findErrors()).not.toEqual([]);
  fireEvent.changeText(screen.getByLabelText('Manager account'), 'colleague@example.com');
  expect(findErrors()).toEqual([]);
});
