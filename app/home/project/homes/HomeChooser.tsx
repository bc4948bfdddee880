import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { useInsets } from '#/components/screen/useInsets';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';
import { explainOtherNetworks } from './readHomes';

const DeviceCounts = ({ home }: { home: NetworkRecord }) => {
  const { onlineCount, totalCount } = countProductTypeNum(home.productTypeCountList);
  return (
    <Text style={type.note}>
      <Text style={onlineCount > 0 && styles.online}>{I18n.t('project.onlineDevice', { num: onlineCount })}</Text>
      {'  '}
      {I18n.t('project.offlineDevice', { num: totalCount - onlineCount })}
    </Text>
  );
};

type Props = {
  isOpen: boolean;
  homes: NetworkRecord[];
  current?: NetworkRecord;
  onClose: () => void;
  onChoose: (home: NetworkRecord) => void;
};

/**
 * Lists the user's homes, and says below why others of his networks are missing. A tap on a home calls `onChoose`; its
 * pencil opens the page that renames or removes it.
 */
export default function HomeChooser({ isOpen, homes, current, onClose, onChoose }: Props) {
  const { top, bottom } = useInsets();
  const title = I18n.t('project.selectNetTitle');
  const edit = (home: NetworkRecord) => {
    onClose();
    navigate('NetWorkEdit', { network: home });
  };
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      swipeToClose={false}
      backdropOpacity={0}
      onDismiss={onClose}
      label={title}
      style={styles.sheet}
    >
      <View style={[styles.head, { paddingTop: top }]}>
        <Press onPress={onClose} aria-label={I18n.t('components.close')} style={styles.close}>
          <Iconfont name="guanbi" color={Colors.text0} />
        </Press>
        <Text role="heading" style={type.title}>
          {title}
        </Text>
      </View>
      <ScrollView contentContainerStyle={[styles.list, { paddingBottom: bottom + space.l }]}>
        <Rows note={explainOtherNetworks()}>
          {homes.map((home) => (
            <Row
              key={home.lnid}
              icon="home"
              iconColor={home === current ? Colors.primary5 : Colors.text3}
              title={
                <Text numberOfLines={1} style={home === current ? type.name : type.row}>
                  {home.networkName}
                </Text>
              }
              note={<DeviceCounts home={home} />}
              arrow={false}
              onPress={() => onChoose(home)}
              control={
                <Press
                  onPress={() => edit(home)}
                  aria-label={I18n.t('home.editHome', { name: home.networkName })}
                  style={styles.edit}
                >
                  <Iconfont name="bianji" size={20} color={Colors.primary5} />
                </Press>
              }
            />
          ))}
        </Rows>
      </ScrollView>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  sheet: {
    height: '100%',
    maxHeight: '100%',
    maxWidth: '100%',
    borderTopLeftRadius: 0,
    borderTopRightRadius: 0,
    backgroundColor: Colors.bg1,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.xs, paddingHorizontal: space.s },
  close: { width: size.touch, height: size.header, alignItems: 'center', justifyContent: 'center' },
  list: { padding: space.l },
  online: { color: Colors.primary5 },
  edit: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center', marginRight: -12 },
});
