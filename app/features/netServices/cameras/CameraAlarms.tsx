import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { LateNotice } from '#/components/screen/LateNotice';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { type CameraInUse, readAlarms } from './cameraPort';
import { cameraKey } from './cameras';

/** Lists the alarms of the switch port that a camera is plugged into; shows nothing if there are none. */
export function CameraAlarms({ camera }: { camera: CameraInUse }) {
  const t = I18n.t;
  const { network, sn, port } = camera;
  const { data, error, refetch } = useRead([...cameraKey(network), 'alarms', sn, port], async () => ({
    alarms: await readAlarms(camera),
  }));
  return (
    <>
      {error ? (
        <LateNotice text={t('ipc.alarmsUnread')} action={t('common.retry')} onAction={() => void refetch()} />
      ) : null}
      {data?.alarms.map(({ createTime, warnLog, solution }, index) => (
        <Card
          // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes while it is shown
          key={index}
          title={t('ipc.portAbnormalWarn')}
          badge={<StatusBadge tone="danger" text={t('common.abnormal')} />}
        >
          {createTime ? <Text style={type.note}>{formatDateTime(createTime, 'yyyy-MM-dd hh:mm')}</Text> : null}
          {warnLog ? <Text style={type.text}>{warnLog}</Text> : null}
          {solution ? <Text style={type.text}>{labelled(t('common.processSuggestion'), solution)}</Text> : null}
        </Card>
      ))}
    </>
  );
}
