import type { ScreenProps } from '#/core/navigation';
import { FirstWifiPage } from '#/features/createNet';
import { setWifiFromAfar } from './setWifiFromAfar';

/** Gives the new network its first Wi-Fi. */
export default function CreateNetSetWifi({ route }: ScreenProps<'CreateNetSetWifi' | 'CreateNetSetWifiTunnel'>) {
  const { params } = route;
  const url = 'mainDeviceUrl' in params ? params.mainDeviceUrl : undefined;
  return (
    <FirstWifiPage
      params={params}
      setFromAfar={url ? (wantedWifi) => setWifiFromAfar(params.network, wantedWifi, url) : undefined}
    />
  );
}
