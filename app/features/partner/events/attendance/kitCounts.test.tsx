import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import QRCodeTavrin from '../code/QRCodeTavrin';
import ScheduleStatisticsTavrin from './ScheduleStatisticsTavrin';

const line = useFaultyLine(useSimulator(), '/');
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const route = { key: 'a', name: 'ScheduleStatisticsTavrin', params: undefined } as const;

afterEach(() => queryClient.clear());

test.each([
  ['the page with the code', <QRCodeTavrin key="page" />],
  ['the list of visitors', <ScheduleStatisticsTavrin key="page" route={route} />],
])('%s says that the number of today’s visitors could not be read, and reads it again', async (_, page) => {
  jest.spyOn(console, 'log').mockImplementation();
  await signIn('rina@example.com');
  // The code's own button reads the number again, too.
  line.fault = ({ route: path }) => (/kit.count|qrcode/.test(path) ? { code: 5, msg: 'busy' } : undefined);
  render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <OverlayHost>{page}</OverlayHost>
      </QueryClientProvider>
    </Provider>,
  );
  const error = 'How many have checked in could not be read.';
  await screen.findByText(error);
  screen.getByText('–');
  line.mend();
  const [firstButton] = await screen.findAllByText('Try again');
  fireEvent.press(firstButton);
  const patience = { timeout: 5000 };
  await waitFor(() => expect(screen.queryByText(error)).toBeNull(), patience);
  await waitFor(() => expect(screen.queryByText(/^(–|…|Try again)$/)).toBeNull(), patience);
});
