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

/** Shows what an alarm says: its network and time, the device, the problem and what to do. */
function AlarmText({ data }: { data: NoticeData }) {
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

/** Shows an alarm of one of the user's networks. From here he opens the page where it can be solved, or deletes it. */
export function AlarmCard({ alarm: { data, navigateFunc } }: { alarm: NoticeRecord }) {
  const t = I18n.t;
  const openSolution = useWrite(() => navigateFunc(data), []);
  const deleteAlarm = useWrite(async () => {
    const result = await deleteGlobleNotice(Number(data.id));
    // The notices of its network may contain it, too.
    expireCurrentNotices(NIMBO_WARN);
    return result;
  }, [ALARMS_KEY]);
  const isBusy = openSolution.isBusy || deleteAlarm.isBusy;
  const askToDelete = () =>
    askBefore(
      { title: t('msgCenter.delAlarm'), message: t('msgCenter.delAlarmTips'), act: t('home2.deleteNow') },
      deleteAlarm.run,
    );
  return (
    <Rows head={<AlarmText data={data} />}>
      <SettleRow
        title={t('notice.defaultSolution')}
        isOpening={openSolution.isBusy}
        disabled={isBusy}
        onPress={openSolution.run}
      />
      <RemoveRow title={t('home2.deleteNow')} disabled={isBusy} onPress={askToDelete} />
    </Rows>
  );
}
