import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useProgram } from '../../useProgram';
import { useSwitchOff } from '../../useSwitchOff';
import { alarmKey, endAlarm, readAlarm } from './lineAlarm';

type Props = Pick<SceneCardProps, 'network' | 'fromNimbo'>;

/**
 * Shows how full an Internet line has to be until the cloud warns the user. The switch ends these warnings, a press on
 * the threshold changes it.
 */
export function AlarmPlan({ network, fromNimbo }: Props) {
  const t = I18n.t;
  const key = alarmKey(network);
  const query = useProgram(network, key, {
    read: () => readAlarm(network),
    isInUse: ({ isOn }) => isOn,
  });
  const { switchProps } = useSwitchOff({
    network,
    fromNimbo,
    queryKey: key,
    title: t('bandWidthMonitor.closeTitle'),
    message: t('bandWidthMonitor.confirmCloseBandWidthMonior'),
    endProgram: () => endAlarm(network),
    showsProgress: false,
  });
  const edit = () => navigate('BindWidthMonitor', { network, fromNimbo, isEdit: true });
  return (
    <Reading query={query} loading={<Skeleton kind="rows" rows={2} />} failure={t('bandWidthMonitor.getWarnListFail')}>
      {({ percentage, continuousNum }) => (
        <Rows title={t('NetSceneSmart.schemeConfig')}>
          <SwitchRow title={t('bandWidthMonitor.warnPush')} {...switchProps} />
          <Row
            title={t('bandWidthMonitor.warnThresholdConf')}
            note={
              percentage && continuousNum
                ? t('bandWidthMonitor.threshold', { percentage, minutes: continuousNum })
                : undefined
            }
            onPress={edit}
          />
        </Rows>
      )}
    </Reading>
  );
}
