import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import OpenKestro from './OpenKestro';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const sim = useSimulator();

test('users who may only read a shared network get no tunnel to its devices', async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
  for (const share of sim.world.networks.flatMap(({ shares }) => shares)) share.privilege = 'READ';
  const { serialNumber } = sim.world.devices.find(({ hostName }) => hostName === 'Café gateway') ?? {};
  const network: NetworkRecord = {
    ...networkOf(sim, 'oldtowncafe001'),
    ...{ isShared: true, syncNimboStatus: 'SYNCOK' as const },
    gwLayerDevices: [{ serialNumber, localIp: '192.168.40.1' }] as NetworkRecord['gwLayerDevices'],
  };
  render(<OpenKestro route={{ key: 'web', name: 'OpenKestro', params: { network, fromNimbo: true } }} />);
  fireEvent.press(screen.getByText(I18n.t('toolkit.openPage')));
  const message = I18n.t('common.noPrermission');
  await waitFor(() => expect(overlays.list().at(-1)?.entry).toMatchObject({ message }), { timeout: 5000 });
  expect(sim.world.tunnels).toEqual([]);
});
