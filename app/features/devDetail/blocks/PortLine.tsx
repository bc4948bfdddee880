import { StyleSheet, Text, View } from 'react-native';
import Svg from 'react-native-svg';
import { Iconfont } from '#/components/icon/Iconfont';
import { PortFace } from '#/components/picture/PortFace';
import { Row } from '#/components/screen/Row';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { speedText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { portFaceOf } from './portFace';
import type { MapPort } from './portMapApi';

/** A port as the cloud lists it, with the fields that the front panel doesn't show. */
export type ListedPort = MapPort & { id?: string | number; duplexMode?: string; type?: string; vlan?: string | number };

const powerStates: Record<string, string | undefined> = {
  On: 'common.on',
  Off: 'common.off',
  Unsupport: 'common.notSupport',
  Erroneous: 'common.abnormal',
};

/** A port's `poeStatus` in words. */
export const powerOf = (status = '') => (powerStates[status] ? I18n.t(powerStates[status]) : status);

const factsOf = ({ duplexMode, type: mode, vlan, poeStatus }: ListedPort) => [
  ['direction-twoway', duplexMode],
  ['duankou_shang', mode],
  // 0 is a VLAN, too.
  ['wangluo_new', vlan === undefined || vlan === null ? '' : labelled('VLAN', vlan)],
  ['gongdian', powerOf(poeStatus)],
];

type Props = {
  port: ListedPort;
  /** The port or the device on it has a fault. */
  isFaulty?: boolean;
  onPress?: () => void;
};

/** A row for one port that the cloud lists: its state and speed, and icons with its duplex mode, VLAN and power. */
export function PortLine({ port, isFaulty, onPress }: Props) {
  const { state, fibre, text } = portFaceOf(port);
  return (
    <Row
      onPress={onPress}
      title={
        <View style={styles.port}>
          <Svg width={28} height={28} viewBox="0 0 24 24" role="img" aria-label={I18n.t(text)}>
            <PortFace state={state} fibre={fibre} />
          </Svg>
          <View style={styles.words}>
            <View style={styles.head}>
              <Text style={styles.name}>{port.alias || port.name}</Text>
              {isFaulty ? <StatusBadge tone="danger" text={I18n.t('common.abnormal')} /> : null}
              <Text style={type.text}>
                {port.speed ? labelled(I18n.t('devDetailIntl.speed'), speedText(port.speed)) : I18n.t(text)}
              </Text>
            </View>
            <View style={styles.facts}>
              {factsOf(port).map(([icon = '', fact]) =>
                fact ? (
                  <View key={icon} style={styles.fact}>
                    <Iconfont name={icon} size={16} color={Colors.primary5} />
                    <Text style={type.note}>{fact}</Text>
                  </View>
                ) : null,
              )}
            </View>
          </View>
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  port: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  words: { flex: 1, gap: 2 },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  name: { ...type.name, flex: 1 },
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.m, rowGap: 2 },
  fact: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
});
