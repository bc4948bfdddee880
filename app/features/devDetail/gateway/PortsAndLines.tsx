/*
 * Reads a gateway's state and turns it into the port picture and the list of Internet lines.
 * `useGateway` is exported so that a page can use the rates or settings from the same read, under
 * the same key, while `PortsAndLines` shows its loading and failure.
 */
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import { linesOf } from './Lines';
import { Ports } from './Ports';
import { readGatewayState } from './readGateway';

export const useGateway = (page: DevicePage) => useRead([...deviceKey(page), 'ports'], () => readGatewayState(page));

/** A gateway's front panel and Internet lines. */
export function PortsAndLines({ page }: { page: DevicePage }) {
  // The type name decides whether the power budget is shown: only names containing "-P" get it,
  // even if the device reports one.
  const { deviceTypeName } = transformDeviceInfo(page.item, page.fromNimbo);
  return (
    <Reading query={useGateway(page)} failure={I18n.t('netInfo.getVuPortInfoFail')} loading={<Skeleton kind="block" />}>
      {({ ports, poe, rates, config }) => (
        <Ports
          rows={[ports]}
          poe={deviceTypeName.includes('-P') ? poe : undefined}
          lines={linesOf({ rates, wan: config?.wan })}
        />
      )}
    </Reading>
  );
}
