import { memo, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Pieces } from '#/components/screen/Pieces';
import { Row, type RowProps } from '#/components/screen/Row';
import { SignalBars } from '#/components/screen/SignalBars';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { transformStaInfo } from '#/core/helpers/staInfo';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { ClientPicture } from './ClientPicture';
import { isWireless, joiningTextOf, signalOf } from './display';

type TileProps = { client: StaInfo; fromNimbo: boolean; size?: number };

/** A client's picture on its ground. */
export const MakerTile = ({ client, fromNimbo, size = 40 }: TileProps) => (
  <View style={[styles.tile, { width: size, height: size }]} aria-hidden>
    <ClientPicture client={client} fromNimbo={fromNimbo} size={size * 0.6} />
  </View>
);

type Props = Pick<RowProps, 'onPress' | 'control' | 'several' | 'chosen' | 'disabled' | 'arrow' | 'right'> & {
  client: StaInfo;
  fromNimbo: boolean;
  /** Beside the name. */
  badge?: ReactNode;
  /** Replaces the connection and its time; `right` replaces the signal. */
  note?: string;
};

/** Shows a client in a list: its name, how it is connected, and its signal. */
export const ClientRow = memo(({ client, fromNimbo, badge, note, right, ...row }: Props) => {
  const shownClient = transformStaInfo(client, fromNimbo);
  const isOnWifi = isWireless(shownClient);
  const signal = signalOf(shownClient.rssi);
  const hasCable = shownClient.staType === 'wire';
  const cableIcon = hasCable ? <Iconfont name="duankou" size={18} color={Colors.success5} /> : undefined;
  return (
    <Row
      {...row}
      lineStyle={styles.line}
      title={
        <View style={styles.client}>
          <MakerTile client={client} fromNimbo={fromNimbo} />
          <View style={styles.words}>
            <View style={styles.head}>
              <Text numberOfLines={1} style={styles.name}>
                {shownClient.aliasNameShow}
              </Text>
              {badge}
            </View>
            {isOnWifi && !note ? (
              <Pieces
                pieces={[
                  joiningTextOf(shownClient),
                  <Text key="signal" style={signal.level === 1 && styles.weak}>
                    {signal.text}
                  </Text>,
                ]}
              />
            ) : (
              <Text style={type.note}>{note ?? joiningTextOf(shownClient)}</Text>
            )}
          </View>
        </View>
      }
      right={right ?? (isOnWifi ? <SignalBars level={signal.level} /> : cableIcon)}
    />
  );
});

const styles = StyleSheet.create({
  line: { minHeight: 80 },
  client: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  tile: { alignItems: 'center', justifyContent: 'center', borderRadius: radius.tile, backgroundColor: Colors.bg1 },
  words: { flex: 1, minWidth: 0, gap: 1 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
  name: { ...type.name, flexShrink: 1 },
  weak: { color: Colors.danger5, fontWeight: '600' },
});
