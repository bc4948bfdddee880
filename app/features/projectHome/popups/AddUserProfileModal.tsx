import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';

type Props = { visible: boolean; onClose: () => void; navigation?: unknown };

/** Invites the user to fill in his profile. */
export function AddUserProfileModal({ visible, onClose }: Props) {
  const goOn = () => {
    trackEvent(eventRecords.evClickSurvey);
    onClose();
    navigate('AddUserProfile', { checkUserProfile: false });
  };
  return (
    <ModalSheet
      isOpen={visible}
      backdropOpacity={0.5}
      backdropPressToClose={false}
      backButtonClose={false}
      label={I18n.t('userCenterIntl.userTip1')}
      style={styles.card}
    >
      <Press aria-label={I18n.t('components.close')} onPress={onClose} reach={8} style={styles.close}>
        <Iconfont name="guanbi" size={18} color={Colors.white} />
      </Press>
      <Text role="heading" style={styles.title}>
        {I18n.t('userCenterIntl.userTip1')}
      </Text>
      <Text style={type.text}>{I18n.t('userCenterIntl.userTip2')}</Text>
      <View style={styles.buttons}>
        <Button type="text" onPress={onClose}>
          {I18n.t('common.processNextTime')}
        </Button>
        <Button type="primary" onPress={goOn}>
          {I18n.t('Common.OK')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  card: { width: undefined, left: 35, right: 35, position: 'absolute', padding: 20, gap: space.m },
  close: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopRightRadius: radius.dialog,
    borderBottomLeftRadius: radius.badge,
    backgroundColor: `${Colors.text0}99`,
  },
  title: { ...type.title, color: Colors.primary5, marginRight: space.xl },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: space.s, marginTop: space.s },
});
