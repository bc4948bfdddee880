/*
 * Shows a command-line router: its total rates, port panel and Internet lines, all from one
 * `readRouter` call. The page component chooses the frame and whether a client count stands beside
 * the rates, and `RouterPorts` does the reading and drawing.
 */
import type { ReactNode } from 'react';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { DeviceFrame } from '../common/DeviceFrame';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import { Clients, Figures } from './Figures';
import { linesOf } from './Lines';
import { Ports } from './Ports';
import { readRouter } from './readRouter';

/** A command-line router's panel and lines. Another page uses it, too. */
export function RouterPorts({ page, children }: { page: DevicePage; children?: ReactNode }) {
  // The signal lets an aborted read stop waiting for the cloud to refresh the router.
  const query = useRead([...deviceKey(page), 'ports'], (signal) => readRouter(page, signal));
  // The figures stand outside `Reading`, so they and the children stay visible with a dash while
  // the ports load or fail.
  return (
    <>
      <Figures rates={query.data?.rates}>{children}</Figures>
      <Reading query={query} failure={I18n.t('netInfo.getVuPortInfoFail')} loading={<Skeleton kind="block" />}>
        {({ rows, poe, rates }) => <Ports rows={rows} poe={poe} lines={linesOf({ rates })} />}
      </Reading>
    </>
  );
}

/** The page of a command-line router. */
export default function KovDetailInfo({ route }: ScreenProps<'KovDetailInfo'>) {
  const page = route.params;
  // Returns the ports alone, without `DeviceFrame` or a client count.
  if (page.isIntlKUMAVU) return <RouterPorts page={page} />;
  return (
    <DeviceFrame page={page}>
      <RouterPorts page={page}>{/GATEWAY/.test(page.item.productType) ? null : <Clients page={page} />}</RouterPorts>
    </DeviceFrame>
  );
}
