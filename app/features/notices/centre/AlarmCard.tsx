import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { _getDeviceMsg } from '../NoticeCard';
import { deleteGlobleNotice } from '../registry/accountNotices';
import type { NoticeData, NoticeRecord } from '../registry/NoticeRecord';
import { expireCurrentNotices } from '../registry/networkNotices';
import { NIMBO_WARN } from '../sources/alarmOpeners';

/** The key of the list's reads. */
export const ALARMS = 'alarms of all networks';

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
    <View style={styles.words}>
      <View style={styles.head}>
        <Iconfont name="zhuyi2" size={20} color={Colors.danger5} />
        <View style={styles.names}>
          <Text role="heading" style={styles.title}>
            {`${buildName ?? ''}`}
          </Text>
          {createTime ? <Text style={type.note}>{formatDateTime(createTime, 'yyyy-MM-dd hh:mm')}</Text> : null}
        </View>
      </View>
      {lines.map(([name = '', value]) => (
        <Text key={name} style={type.text}>
          {`${t(name)}：${value}`}
        </Text>
      ))}
    </View>
  );
}

export function AlarmCard({ alarm: { data, navigateFunc } }: { alarm: NoticeRecord }) {
  const t = I18n.t;
  const opening = useWrite(() => navigateFunc(data), []);
  const removing = useWrite(async () => {
    const outcome = await deleteGlobleNotice(Number(data.id));
    // It may stand among the notices of its network, too.
    expireCurrentNotices(NIMBO_WARN);
    return outcome;
  }, [ALARMS]);
  const isBusy = opening.isBusy || removing.isBusy;
  const _deleteItem = () =>
    ask({
      title: t('msgCenter.delAlarm'),
      message: t('msgCenter.delAlarmTips'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('home2.deleteNow'), style: 'danger', onPress: removing.run },
      ],
    });
  return (
    <Rows head={<Words data={data} />}>
      <Row
        title={<Text style={styles.open}>{t('notice.defaultSolution')}</Text>}
        right={opening.isBusy ? <ActivityIndicator size="small" /> : undefined}
        disabled={isBusy}
        onPress={opening.run}
      />
      <Row title={<Text style={styles.remove}>{t('home2.deleteNow')}</Text>} disabled={isBusy} onPress={_deleteItem} />
    </Rows>
  );
}

const styles = StyleSheet.create({
  words: { gap: 2 },
  head: { flexDirection: 'row', gap: space.s, marginBottom: space.xs },
  names: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s },
  title: { ...type.header, flexGrow: 1, flexShrink: 1 },
  open: { ...type.name, color: Colors.primary5 },
  remove: { ...type.row, color: Colors.text2 },
});
