import { StyleSheet, Text } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { Popover } from '#/components/kit/Popover';
import { Press } from '#/components/kit/Press';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { gotoAddMeshDevice, gotoCreateNet } from './addRouter';

const Entry = ({ icon, text, onPress }: { icon: IconName; text: string; onPress: () => void }) => (
  <Press onPress={onPress} style={styles.entry}>
    <Iconfont name={icon} color={Colors.primary5} />
    <Text style={[type.row, styles.text]}>{text}</Text>
  </Press>
);

/** A plus with a menu: it adds another home, or another router to `home`. */
export const AddMenu = ({ home }: { home?: NetworkRecord }) => (
  <Popover
    width={264}
    anchor={(open) => (
      <Press onPress={open} aria-label={I18n.t('common.add')} style={styles.plus}>
        <Iconfont name="jia" size={28} color={Colors.white} />
      </Press>
    )}
  >
    {(close) => {
      const closeAndRun = (action: () => unknown) => () => {
        close();
        void action();
      };
      return (
        <>
          <Entry icon="home-outline" text={I18n.t('project.newNetWork')} onPress={closeAndRun(() => gotoCreateNet())} />
          {home ? (
            <Entry
              icon="router-wireless"
              text={I18n.t('project.extensionNet')}
              onPress={closeAndRun(() => gotoAddMeshDevice(home))}
            />
          ) : null}
        </>
      );
    }}
  </Popover>
);

const styles = StyleSheet.create({
  plus: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center', marginRight: -8 },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    minHeight: size.row,
    paddingHorizontal: space.l,
  },
  text: { flex: 1 },
});
