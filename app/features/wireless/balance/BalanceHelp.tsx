import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { isOpen: boolean; onClose: () => void };

/** Opens a window that explains load balancing and its rules. */
export function BalanceHelp({ isOpen, onClose }: Props) {
  const title = I18n.t('StaLoadBalance.loadBalanceTitle');
  return (
    <ModalSheet isOpen={isOpen} label={title} onDismiss={onClose}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.body}>
        <Picture source={getImage(I18n.t('imgPath.common_HuxSupport_Tips'))} />
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <Text style={type.text}>{I18n.t('StaLoadBalance.loadBalanceTips')}</Text>
        <Text style={styles.rules}>{I18n.t('StaLoadBalance.loadBalanceTips2')}</Text>
      </ScrollView>
      <View style={styles.foot}>
        <Button type="primary" onPress={onClose}>
          {I18n.t('common.gotit')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { padding: space.l, gap: space.m },
  title: { ...type.title, textAlign: 'center' },
  rules: { ...type.text, color: Colors.text2 },
  foot: { padding: space.l, paddingTop: 0 },
});
