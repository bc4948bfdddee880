/*
 * Reads a controller's ports from the cloud and draws a line for each. Everything that identifies
 * the controller comes with the route, and the page for `LastKnown` is put together from it.
 * Pulling the list down repeats the read.
 */
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { callInTenant } from '#/services/cloud/tenants';
import { type ListedPort, PortLine } from '../blocks/PortLine';
import { AcPortApi } from '../blocks/portMapApi';
import { LastKnown } from '../cloud';

/** Lists the ports of an access controller, with their state and speed. */
export default function AcPortListEn({ route }: ScreenProps<'AcPortListEn'>) {
  const t = I18n.t;
  const { network, sn, device, deviceName } = route.params;
  useHeader({ title: deviceName, note: t('devDetailIntl.portList') });
  // This key doesn't begin with `deviceKey`, so invalidating the reads of the device leaves the
  // ports as they are.
  const query = useRead(['acPorts', sn], () => callInTenant(network, () => AcPortApi.getPortList({ sn })));
  // An answer without `ports` counts as empty, like one with an empty list. A line's key is the
  // port's id, else its name, else its position: a port without an id but named "LAN1" gets
  // "LAN1".
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <LastKnown page={{ network, item: device, fromNimbo: true }} />
      <Reading
        query={query}
        isEmpty={({ ports }) => !ports?.length}
        empty={<Empty icon="ethernet" title={t('devDetailIntl.noPorts')} />}
      >
        {({ ports = [] }) => (
          <Rows>
            {ports.map((port: ListedPort, index) => (
              <PortLine key={port.id ?? port.name ?? index} port={port} />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
