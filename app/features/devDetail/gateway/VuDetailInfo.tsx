/*
 * Lays out the page of a gateway from two reads, the gateway's state and the device's own record.
 * The rates and settings feed the figures at the top, and `PortsAndLines` uses the same gateway
 * read for the rest.
 */
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import type { ScreenProps } from '#/core/navigation';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { DeviceFrame } from '../common/DeviceFrame';
import { RadioRows } from '../common/RadioRows';
import { useDevice } from '../common/useDevice';
import { Clients, Figures } from './Figures';
import { hasMesh, Mesh } from './Mesh';
import { PortsAndLines, useGateway } from './PortsAndLines';

/**
 * The page of a gateway or home router: its clients, Internet lines and ports. Models with Wi-Fi also show their
 * radios.
 */
export default function VuDetailInfo({ route }: ScreenProps<'VuDetailInfo'>) {
  const page = route.params;
  const { data: gateway } = useGateway(page);
  // Until the device's record is read, the item that came with the route stands in, so the type
  // and online state are known from the first drawing.
  const { deviceTypeName, online } = transformDeviceInfo(useDevice(page).data ?? page.item, page.fromNimbo);
  const hasRadios = online === 'ON' && deviceTypeName.includes(WIRELESS_ROUTER_GATEWAY_MODEL);
  return (
    <DeviceFrame page={page}>
      <Figures rates={gateway?.rates}>
        <Clients page={page} config={gateway?.config} />
      </Figures>
      <PortsAndLines page={page} />
      {hasRadios ? <RadioRows page={page} /> : null}
      {hasMesh(page) ? <Mesh page={page} /> : null}
    </DeviceFrame>
  );
}
