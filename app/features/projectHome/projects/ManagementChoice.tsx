import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Surface } from '#/components/overlay/Surface';
import { IconTile } from '#/components/screen/IconTile';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { lacksInternet } from './internetCheck';

type Props = { name: string; onCloud: () => void; onSite: () => void };

/**
 * Shows the two ways to a project: through the cloud, or on site over its Wi-Fi. The one that works now is the large
 * button.
 */
const ManagementChoice = ({ name, onCloud, onSite }: Props) => {
  const t = I18n.t;
  const cloud = {
    title: t('projectV2.cloudManage'),
    note: t('projectV2.remoteManageProj'),
    icon: 'yunguanli',
    open: onCloud,
  };
  const site = {
    title: t('projectV2.sceneManage'),
    note: t('projectV2.onSiteText'),
    icon: 'wifi_y',
    open: onSite,
  };
  const [usualWay, otherWay] = lacksInternet() ? [site, cloud] : [cloud, site];
  return (
    <>
      <SheetHead
        title={name}
        right={
          <Press onPress={otherWay.open} style={styles.other}>
            <Text style={styles.otherText}>{otherWay.title}</Text>
            <Iconfont name="youbian" size={20} color={Colors.primary5} />
          </Press>
        }
      />
      <Press onPress={usualWay.open} style={styles.first} pressedStyle={styles.pressed}>
        <IconTile name={usualWay.icon} size={72} round style={styles.tile} />
        <View style={styles.words}>
          <Text style={styles.title}>{usualWay.title}</Text>
          <Text numberOfLines={2} style={styles.note}>
            {usualWay.note}
          </Text>
        </View>
      </Press>
    </>
  );
};

/**
 * Asks whether to open a project through the cloud or on site, and runs `onCloud` or `onSite`. The large button is for
 * the cloud if there is Internet, otherwise for the way on site.
 */
export const chooseManagement = ({ name, onCloud, onSite }: Props): void => {
  overlays.show({
    kind: 'element',
    render: (close) => {
      const closeAndRun = (openProject: () => void) => () => {
        close();
        openProject();
      };
      return (
        <Surface
          position="bottom"
          backdropOpacity={0.3}
          onBackdrop={close}
          onSwipe={close}
          label={name}
          style={styles.sheet}
        >
          <ManagementChoice name={name} onCloud={closeAndRun(onCloud)} onSite={closeAndRun(onSite)} />
        </Surface>
      );
    },
  });
};

const styles = StyleSheet.create({
  sheet: { minHeight: 300 },
  other: { flexDirection: 'row', alignItems: 'center', height: size.touch, paddingLeft: space.m },
  otherText: { ...type.label, color: Colors.primary5 },
  first: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.m,
    marginHorizontal: space.l,
    marginBottom: space.l,
    padding: space.l,
    borderRadius: radius.card,
    backgroundColor: Colors.primary1,
  },
  pressed: { backgroundColor: '#D9E6FD' },
  tile: { backgroundColor: Colors.bg3 },
  words: { alignItems: 'center', gap: 2 },
  title: { ...type.name, textAlign: 'center' },
  note: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
