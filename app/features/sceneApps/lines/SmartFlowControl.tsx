import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { navigate } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { lineOfBand } from '#/features/netSettings';
import { useProgram } from '../useProgram';
import { useSwitchOff } from '../useSwitchOff';
import { endFlowControl, readFlowControl } from './flowControl';

/**
 * Shows the speeds of the Internet lines that the gateway divides fairly among the clients. The switch ends this, a
 * press on a line leads to the settings.
 */
export default function SmartFlowControl({ network, fromNimbo }: SceneCardProps) {
  const t = I18n.t;
  const key = ['flowControl', network.lnid];
  const query = useProgram(network, key, {
    read: () => readFlowControl(network),
    isInUse: ({ isOn }) => isOn,
  });
  const { switchProps } = useSwitchOff({
    network,
    fromNimbo,
    queryKey: key,
    title: t('sceneApply.closeFlowTitle'),
    message: t('sceneApply.closeFlowText'),
    endProgram: () => endFlowControl(network),
    showsProgress: false,
  });
  const edit = () =>
    navigate('EditIntFlowCtrl', { network, fromNimbo: true, isFromScene: true, refresh: () => void query.refetch() });
  return (
    <Reading query={query} loading={<Skeleton kind="rows" />} failure={t('createNet.canNotGetFlow')}>
      {({ bands }) => (
        <>
          <Rows>
            <SwitchRow title={t('domain.smartFlowControl')} {...switchProps} />
          </Rows>
          {bands.length ? (
            <Rows title={t('sceneApply.lineSpeeds')}>
              {bands.map((band) => (
                <Row
                  key={band.ifname}
                  title={t('createNet.externalLineInfo', { wan: lineOfBand(band) })}
                  note={[
                    labelled(t('pageFlowCtrl.downFlow'), withUnit(band.downloadBand, 'Mbps')),
                    labelled(t('pageFlowCtrl.upFlow'), withUnit(band.uploadBand, 'Mbps')),
                  ].join(' · ')}
                  onPress={edit}
                />
              ))}
            </Rows>
          ) : null}
        </>
      )}
    </Reading>
  );
}
