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
  // The code has a button of its own, which reads the number again, too.
  ['the page with the code', <QRCodeTavrin key="page" />, 2],
  ['the list of visitors', <ScheduleStatisticsTavrin key="page" route={route} />, 1],
])(
  '%s says that the number of today’s visitors could not be read, and reads it again',
  async (_, page, buttonCount) => {
    jest.spyOn(console, 'log').mockImplementation();
    await signIn('rina@example.com');
    line.fault = ({ route: path }) => (/kit.count|qrcode/.test(path) ? { code: 5, msg: 'busy' } : undefined);
    render(
      <Provider store={store}>
        <QueryClientProvider client={queryClient}>
          <OverlayHost>{page}</OverlayHost>
        </QueryClientProvider>
      </Provider>,
    );
    const error = 'How many have checked in could not be read.';
    const patience = { timeout: 5000 };
    await screen.findByText(error, {}, patience);
    screen.getByText('–');
    // A read that failed only after the press would need another one.
    await waitFor(() => expect(screen.getAllByText('Try again')).toHaveLength(buttonCount), patience);
    line.mend();
    fireEvent.press(screen.getAllByText('Try again')[0]);
    await waitFor(() => expect(screen.queryByText(error)).not.toBeOnTheScreen(), patience);
    await waitFor(() => expect(screen.queryByText(/^(–|…|Try again)$/)).not.toBeOnTheScreen(), patience);
  },
);
