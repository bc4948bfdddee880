import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { networkOf } from '#/model/signIn.fixture';
import { useScreenOnSite } from '../screenOnSite.fixture';
import { DevVerifyModal } from './DevVerifyModal';

const { sim, show } = useScreenOnSite();

test('a device with an unknown password doesn’t block the others', async () => {
  const devices = sim.world.devices.filter(({ networkId }) => networkId === 'maplestreet001').slice(0, 2);
  for (const { documents } of devices) documents.verify = 'VERIFIED_PWD_ERR';
  show(
    <>
      <DevVerifyModal network={networkOf(sim, 'maplestreet001')} fromNimbo />
      <OverlayHost />
    </>,
  );
  fireEvent.press(await screen.findByText(I18n.t('NetInfoDetail.enterPassword')));
  fireEvent.press(await screen.findByText(new RegExp(devices[1]?.serialNumber ?? '')));
  fireEvent.press(screen.getByText(I18n.t('common.confirm')));
  await waitFor(() => expect(overlays.list()).toHaveLength(1));
  const [question] = overlays.list();
  if (question?.entry.kind === 'password') question.entry.answer('Network-2026');
  await waitFor(() =>
    expect(devices.map(({ documents }) => documents.verify)).toEqual(['VERIFIED_PWD_ERR', undefined]),
  );
});
