import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { PortLine } from '../../blocks/PortLine';
import { LastKnown } from '../blocks/LastKnown';
import { isFaulty, openPort, withCamera } from './cameraPorts';
import { useSwitchPorts } from './useSwitchPorts';

/** Lists the ports of an enterprise switch. A press opens the port's page. */
export default function SwitchPortListEn({ route }: ScreenProps<'SwitchPortListEn'>) {
  const t = I18n.t;
  const { network, sn, device, deviceName } = route.params;
  useHeader({ title: deviceName, note: t('devDetailIntl.portList') });
  const query = useSwitchPorts(network, sn);
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <LastKnown page={{ network, item: device, fromNimbo: true }} />
      <Reading
        query={query}
        isEmpty={({ ports }) => !ports.length}
        empty={<Empty icon="ethernet" title={t('devDetailIntl.noPorts')} />}
      >
        {({ ports, cameras }) => (
          <Rows>
            {ports.map((port) => {
              const cameraPort = withCamera(port, cameras);
              return (
                <PortLine
                  key={port.name}
                  port={port}
                  isFaulty={isFaulty(cameraPort)}
                  onPress={() => openPort(cameraPort, { network, sn, device, deviceName })}
                />
              );
            })}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
