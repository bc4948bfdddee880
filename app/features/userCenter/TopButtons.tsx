import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Badge } from '#/components/kit/Badge';
import { Press } from '#/components/kit/Press';
import { tell } from '#/components/overlay/tell';
import { size } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { requestPermission } from '#/platform/phone';
import { askToSignIn } from './askToSignIn';

/** Chooses the icon by what waits there. Only the common one shows the number of open alarms. */
const iconOf = (sleepyCount: number, reportCount: number) => {
  if (sleepyCount > 0) return { kind: 'sleepy', name: 'bell-alert' } as const;
  if (reportCount > 0) return { kind: 'report', name: 'newspaper' } as const;
  return { kind: 'common', name: 'message-text' } as const;
};

const openMessages = () => {
  if (store.getState().app.nimboAuth) navigate('MsgLargeClassList');
  else askToSignIn('account.goMsCenter', 'account.goLogin');
};

const openScanner = async () => {
  const { success, msg } = await requestPermission({ type: 'camera', tipTextPre: I18n.t('account.scan') });
  if (success) navigate('ScanQrCode');
  else tell('common.notice', msg);
};

/** Two buttons: one opens the messages, and shows by its icon and number what is unread; the other scans a code. */
export function TopButtons() {
  const alarmCount = useSelector(({ app }: StoreState) => app.diagnosisInfoNums ?? 0);
  const sleepyCount = useSelector(({ notice }: StoreState) => notice.sleepyMsgTotalNum ?? 0);
  const reportCount = useSelector(({ home }: StoreState) => home.zhoubaoMsgTotalNum);
  const icon = iconOf(sleepyCount, reportCount);
  const count = icon.kind === 'common' ? alarmCount : 0;
  const label = count ? I18n.t('userCenterIntl.newMessages', { count }) : I18n.t('userCenterIntl.messages');
  return (
    <View style={styles.row}>
      <Press aria-label={label} onPress={openMessages} style={styles.button}>
        <Badge text={count} dot={icon.kind !== 'common'}>
          <Iconfont name={icon.name} color={Colors.text0} />
        </Badge>
      </Press>
      <Press aria-label={I18n.t('scanQrCode.title')} onPress={() => void openScanner()} style={styles.button}>
        <Iconfont name="saoma" size={30} color={Colors.text0} />
      </Press>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 4 },
  button: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
