import { Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { askBefore } from '#/components/overlay/askBefore';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { NoticeWords, RemoveRow, SettleRow } from '../NoticeParts';
import { deleteGlobleNotice } from '../registry/accountNotices';
import { _getDeviceMsg } from '../registry/category';
import type { NoticeData, NoticeRecord } from '../registry/NoticeRecord';
import { expireCurrentNotices } from '../registry/networkNotices';
import { NIMBO_WARN } from '../sources/alarmOpeners';

export const ALARMS_KEY = 'alarms of all networks';

const timeOf = (time: number) =>
  [formatDateTime(time, 'yyyy-MM-dd hh:mm'), clockNote('phone', store.getState().app.nimboAuth?.timeZone)]
    .filter(Boolean)
    .join(' · ');

function Words({ data }: { data: NoticeData }) {
  const t = I18n.t;
  const { buildName, createTime, productClass, warnLog, solution } = data;
  const lines = [
    ['notice.abnormalDevice', _getDeviceMsg(data)],
    ['device.deviceType', productClass],
    ['notice.warn', warnLog],
    ['notice.solution', solution],
  ].filter(([, value]) => value);
  return (
    <NoticeWords title={`${buildName ?? ''}`} time={createTime ? timeOf(createTime) : undefined} color={Colors.danger5}>
      {lines.map(([name = '', value]) => (
        <Text key={name} style={type.text}>
          {labelled(t(name), value)}
        </Text>
      ))}
    </NoticeWords>
  );
}

export function AlarmCard({ alarm: { data, navigateFunc } }: { alarm: NoticeRecord }) {
  const t = I18n.t;
  const opening = useWrite(() => navigateFunc(data), []);
  const removing = useWrite(async () => {
    const outcome = await deleteGlobleNotice(Number(data.id));
    // The notices of its network may contain it, too.
    expireCurrentNotices(NIMBO_WARN);
    return outcome;
  }, [ALARMS_KEY]);
  const isBusy = opening.isBusy || removing.isBusy;
  const _deleteItem = () =>
    askBefore(
      { title: t('msgCenter.delAlarm'), message: t('msgCenter.delAlarmTips'), act: t('home2.deleteNow') },
      removing.run,
    );
  return (
    <Rows head={<Words data={data} />}>
      <SettleRow
        title={t('notice.defaultSolution')}
        isOpening={opening.isBusy}
        disabled={isBusy}
        onPress={opening.run}
      />
      <RemoveRow title={t('home2.deleteNow')} disabled={isBusy} onPress={_deleteItem} />
    </Rows>
  );
}
