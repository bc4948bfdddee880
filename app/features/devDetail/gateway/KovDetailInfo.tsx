import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { DeviceFrame } from '../common/DeviceFrame';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import { Lines } from './Lines';
import { Ports } from './Ports';
import { readRouter } from './readRouter';

/** A command-line router's panel and lines; it can stand in another page. */
export function RouterPorts({ page }: { page: DevicePage }) {
  const read = useRead([...deviceKey(page), 'ports'], (signal) => readRouter(page, signal));
  return (
    <Reading read={read} failure={I18n.t('netInfo.getVuPortInfoFail')} loading={<Skeleton kind="block" />}>
      {({ rows, poe, rates }) => (
        <>
          <Ports rows={rows} poe={poe} />
          <Lines rates={rates} />
        </>
      )}
    </Reading>
  );
}

export default function KovDetailInfo({ route }: ScreenProps<'KovDetailInfo'>) {
  const page = route.params;
  const ports = <RouterPorts page={page} />;
  return page.isIntlKUMAVU ? ports : <DeviceFrame page={page}>{ports}</DeviceFrame>;
}
