import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { queryClient } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { stateKey } from '../networkPage/readNetwork';
import type { Job } from './Toolbox';
import { useTools } from './useTools';

const Part = ({ name, job }: { name: string; job: Job }) => {
  const { toolbox, overlay } = useTools({ network: { lnid: 'office' } as NetworkRecord, fromNimbo: true });
  return (
    <>
      <Press onPress={() => toolbox.run(job)}>
        <Text>{name}</Text>
      </Press>
      {overlay}
    </>
  );
};

test('once the user has stopped waiting for a tool, he can open one in another part of the page', async () => {
  let answer = (): void => {};
  const lateJob: Job = () => new Promise((resolve) => (answer = () => resolve(undefined)));
  const open = jest.fn();
  render(
    <QueryClientProvider client={queryClient}>
      <Part name="Roaming" job={lateJob} />
      <Part name="Set up all" job={async () => open} />
      <OverlayHost />
    </QueryClientProvider>,
  );
  fireEvent.press(screen.getByText('Roaming'));
  fireEvent.press(await screen.findByText('Cancel', {}, { timeout: 5000 }));
  fireEvent.press(screen.getByText('Set up all'));
  await waitFor(() => expect(open).toHaveBeenCalled());
  await act(async () => answer());
});

test('from afar, the tools learn from the page’s own read that the cloud doesn’t answer, and when it does again', async () => {
  const network = { lnid: 'shop' } as NetworkRecord;
  const { result } = renderHook(() => useTools({ network, fromNimbo: true }), {
    wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  });
  const read = (queryFn: () => Promise<object>) =>
    act(() => queryClient.prefetchQuery({ queryKey: stateKey(network, true), queryFn }));
  await read(() => Promise.reject(new Error('No answer')));
  await waitFor(() => expect(result.current.toolbox.cloudFault?.message).toBe('No answer'));
  await read(async () => network);
  await waitFor(() => expect(result.current.toolbox.cloudFault).toBeUndefined());
});
