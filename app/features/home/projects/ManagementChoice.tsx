import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { IconTile } from '#/components/screen/IconTile';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { onCloud: () => void; onSite: () => void };

/** Through the cloud, which is what most come for, or on site. */
export const ManagementChoice = ({ onCloud, onSite }: Props) => (
  <View style={styles.choices}>
    <Press
      onPress={onCloud}
      style={styles.cloud}
      pressedStyle={styles.pressed}
      aria-label={I18n.t('projectV2.cloudManage')}
    >
      <IconTile name="yunguanli" size={56} round style={styles.tile} />
      <View style={styles.words}>
        <Text style={type.name}>{I18n.t('projectV2.cloudManage')}</Text>
        <Text numberOfLines={2} style={styles.note}>
          {I18n.t('projectV2.remoteManageProj')}
        </Text>
      </View>
      <Iconfont name="youbian" color={Colors.primary5} />
    </Press>
    <Press onPress={onSite} style={styles.site}>
      <Text style={styles.siteText}>{I18n.t('projectV2.sceneManage')}</Text>
      <Iconfont name="youbian" size={20} color={Colors.primary5} />
    </Press>
  </View>
);

const styles = StyleSheet.create({
  choices: { gap: space.m, paddingHorizontal: space.l },
  cloud: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.l,
    minHeight: 120,
    padding: space.l,
    borderRadius: radius.card,
    backgroundColor: Colors.primary1,
  },
  pressed: { backgroundColor: '#D9E6FD' },
  tile: { backgroundColor: Colors.bg3 },
  words: { flex: 1, gap: 2 },
  note: { ...type.text, color: Colors.text2 },
  site: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', minHeight: size.touch },
  siteText: { ...type.label, color: Colors.primary5 },
});
