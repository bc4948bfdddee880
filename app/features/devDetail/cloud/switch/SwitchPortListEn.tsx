import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { PortLine } from '../../blocks/PortLine';
import { portFaceOf } from '../../blocks/portFace';
import { openPort } from './cameraPorts';
import { useSwitchPorts } from './useSwitchPorts';

/** The ports of a switch, one by one. */
export default function SwitchPortListEn({ route }: ScreenProps<'SwitchPortListEn'>) {
  const t = I18n.t;
  const { network, sn, deviceName } = route.params;
  useHeader({ title: deviceName, subtitle: t('devDetailIntl.portList') });
  const read = useSwitchPorts(network, sn);
  return (
    <Screen refreshing={read.isRefetching} onRefresh={() => void read.refetch()}>
      <Reading
        read={read}
        isEmpty={({ ports }) => !ports.length}
        empty={<Empty icon="ethernet" title={t('devDetailIntl.noPorts')} />}
      >
        {({ ports, cameras }) => (
          <Rows>
            {ports.map((port) => {
              const { name = '', alias, status, speed } = port;
              const errorType = portFaceOf(port).state === 'fault' ? 'Blocked' : 'None';
              const camera = cameras.find(({ interfaceGist }) => interfaceGist === name);
              const shown = camera ?? { interfaceGist: name, alias, status, speed, errorType };
              return <PortLine key={name} port={port} onPress={() => openPort(shown, { network, sn, deviceName })} />;
            })}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
