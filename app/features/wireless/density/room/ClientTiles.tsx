import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { SignalBars } from '#/components/screen/SignalBars';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n, numberText, withUnit } from '#/core/text/I18n';
import { type DensitySta, isSlow, rateOf, signalLevel } from './rates';

type Props = { clients: DensitySta[]; slowLimit: number; onPress: (client: DensitySta) => void };

/** Shows a tile for each client of an access point. Slow clients stand out. */
export function ClientTiles({ clients, slowLimit, onPress }: Props) {
  if (!clients.length) return <Empty icon="terminal" title={I18n.t('common.noData')} />;
  return (
    <Card>
      <Text style={type.note}>{I18n.t('HighDensityLumo.tilesTip', { limit: slowLimit })}</Text>
      <View style={styles.tiles}>
        {clients.map((client, index) => {
          const rate = isSlow(client, slowLimit) ? withUnit(rateOf(client) ?? '', 'KB/s') : undefined;
          return (
            <Press
              // biome-ignore lint/suspicious/noArrayIndexKey: some clients come without an address
              key={`${client.mac} ${index}`}
              aria-label={[client.alias || macText(client.mac), rate].filter(Boolean).join(', ')}
              onPress={() => onPress(client)}
              style={[styles.tile, !!rate && styles.slow]}
            >
              {rate ? (
                <>
                  <SignalBars level={signalLevel(client)} size={16} />
                  <Text style={styles.rate}>{numberText(rateOf(client) ?? '')}</Text>
                  <Text style={styles.unit}>KB/s</Text>
                </>
              ) : null}
            </Press>
          );
        })}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  tile: {
    width: 58,
    height: 58,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.tile,
    backgroundColor: Colors.success10,
  },
  slow: { backgroundColor: tones.danger.ground },
  rate: { ...type.label, color: tones.danger.text },
  unit: { fontWeight: '400', fontSize: 10, lineHeight: 12, color: tones.danger.text },
});
