import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { getNoticeColor, translateFenglei, translateSolutionFlag } from './registry/category';
import type { NoticeData, NoticeRecord } from './registry/NoticeRecord';

/** What a device is called until it gets a name. */
const FACTORY_NAME = 'tolvar';

export const _getDeviceMsg = ({ sn, deviceName = '' }: NoticeData) =>
  sn && `${deviceName === FACTORY_NAME ? I18n.t('common.unnamedDevice') : deviceName} (${sn})`.trim();

function Words({ data, timezone }: { data: NoticeData; timezone?: string }) {
  const { createTime, pinned, warnTypeDesc, warnLog = '', solution, productClass } = data;
  const device = _getDeviceMsg(data);
  return (
    <View style={styles.words}>
      <View style={styles.head}>
        <Iconfont name="zhuyi2" size={20} color={getNoticeColor(data)} />
        <View style={styles.names}>
          <Text role="heading" style={[styles.title, pinned && styles.pinned]}>
            {pinned ? I18n.t('home2.stopTip') : warnTypeDesc}
          </Text>
          {createTime ? (
            <Text style={type.note}>{formatTimezoneTime(createTime, timezone ?? null, 'String')}</Text>
          ) : null}
        </View>
      </View>
      {device ? <Text style={type.note}>{I18n.t('home2.ErrorDev') + device}</Text> : null}
      {productClass ? <Text style={type.note}>{I18n.t('home2.DevType') + productClass}</Text> : null}
      <Text style={type.text}>{`${translateFenglei(data)}：${warnLog.trim()}`}</Text>
      {solution ? <Text style={type.text}>{solution}</Text> : null}
    </View>
  );
}

/** The list shows what is left. */
const readAgain = () => store.dispatch(appActions.scanNotice({ force: false }));

const confirm = (message: string, onConfirm: () => void) =>
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t(message),
    buttons: [
      { text: I18n.t('home2.thinkAgain'), style: 'cancel' },
      { text: I18n.t('common.confirm'), onPress: onConfirm },
    ],
  });

type Props = { notice: NoticeRecord; timezone?: string };

/** One notice: the first row settles it, the others only remove it. */
export function NoticeCard({ notice, timezone }: Props) {
  const t = I18n.t;
  const { data, navigateFunc, delFunc, delFuncLocal } = notice;
  const opening = useWrite(() => navigateFunc(data), []);
  const removing = useWrite(async (remove: () => Promise<unknown>) => {
    try {
      return await remove();
    } finally {
      readAgain();
    }
  }, []);
  const isBusy = opening.isBusy || removing.isBusy;
  const remove = (title: string, onPress: (() => void) | undefined) =>
    onPress ? <Row title={<Text style={styles.remove}>{t(title)}</Text>} disabled={isBusy} onPress={onPress} /> : null;
  const _delNotice = delFunc && (() => removing.run(() => delFunc(data)));
  const _delAndForbidNotice =
    delFunc && (() => confirm('home2.noticeTip', () => removing.run(() => delFunc(data, { enable: false }))));
  const _delNoticeLocal = delFuncLocal && (() => confirm('notice.delNoticeTips', () => removing.run(delFuncLocal)));
  return (
    <Rows head={<Words data={data} timezone={timezone} />}>
      <Row
        title={<Text style={styles.settle}>{translateSolutionFlag(data)}</Text>}
        right={opening.isBusy ? <ActivityIndicator size="small" /> : undefined}
        disabled={isBusy}
        onPress={opening.run}
      />
      {remove('home2.deleteNow', _delNotice)}
      {remove('home2.deleteYes', _delAndForbidNotice)}
      {remove('notice.delNotice', _delNoticeLocal)}
    </Rows>
  );
}

const styles = StyleSheet.create({
  words: { gap: 2 },
  head: { flexDirection: 'row', gap: space.s, marginBottom: space.xs },
  // The time stands under a long title.
  names: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s },
  title: { ...type.header, flexGrow: 1, flexShrink: 1 },
  pinned: { color: Colors.danger5 },
  settle: { ...type.name, color: Colors.primary5 },
  remove: { ...type.row, color: Colors.text2 },
});
