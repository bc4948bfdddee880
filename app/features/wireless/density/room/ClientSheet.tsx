import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { IconTile } from '#/components/screen/IconTile';
import { space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n, withUnit } from '#/core/text/I18n';
import { agreedRate, type DensitySta, isSlow, radioOf, rateOf } from './rates';
import type { PlannedPoint, Radio } from './service';

const words = (key: string) => I18n.t(`HighDensityLumo.${key}`);

type FactProps = { label: string; value?: string | number; isBad?: boolean };

const Fact = ({ label, value, isBad }: FactProps) => (
  <View>
    <Text style={type.note}>{label}</Text>
    <Text style={[type.text, isBad && styles.bad]}>{value || '--'}</Text>
  </View>
);

type Props = {
  /** The sheet is open while it is set. */
  client?: DensitySta;
  place?: PlannedPoint;
  radioList: Radio[];
  slowLimit: number;
  onClose: () => void;
  /** Shows the radios. */
  onMore: () => void;
};

/**
 * Opens a sheet about a client and the access point that serves it: their names, the client's speed, and how busy the
 * channel is.
 */
export function ClientSheet({ client, place, radioList, slowLimit, onClose, onMore }: Props) {
  const { ssid, band = '', alias } = client ?? {};
  const title = `${ssid || '--'}${band ? ` (${band})` : ''}`;
  const utilization = client && radioOf(client, radioList)?.chnlutiList?.at(-1)?.utilization;
  const rate = client && rateOf(client);
  return (
    <ModalSheet isOpen={!!client} position="bottom" swipeToClose={false} onDismiss={onClose} label={title}>
      {client ? (
        <>
          <SheetHead title={title} onClose={onClose} />
          <View style={styles.content}>
            <View aria-hidden style={styles.link}>
              <IconTile name="terminal" />
              <View style={styles.line} />
              <Iconfont name="wifi" color={Colors.primary5} />
              <View style={styles.line} />
              <IconTile name="ap" />
            </View>
            <View style={styles.sides}>
              <View style={styles.side}>
                <Fact label={I18n.t('common.name')} value={alias} />
                <Fact label="MAC" value={macText(client.mac)} />
                <Fact label={words('negotiating')} value={withUnit(agreedRate(client), 'Mbps')} />
                <Fact
                  label={words('nowRate')}
                  value={rate && withUnit(rate, 'KB/s')}
                  isBad={isSlow(client, slowLimit)}
                />
              </View>
              <View style={styles.side}>
                <Fact label={words('deviceName')} value={place?.devName} />
                <Fact label="SN" value={place?.sn} />
                <Fact label={words('utilization')} value={utilization ? withUnit(utilization, '%') : undefined} />
              </View>
            </View>
            <Button onPress={onMore}>{words('seeRadios')}</Button>
          </View>
        </>
      ) : null}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: space.l, paddingBottom: space.l, gap: space.l },
  link: { flexDirection: 'row', alignItems: 'center', gap: space.s, paddingHorizontal: space.xl },
  line: { flex: 1, borderTopWidth: 2, borderStyle: 'dashed', borderColor: Colors.line1 },
  sides: { flexDirection: 'row', gap: space.l },
  side: { flex: 1, gap: space.s },
  bad: { color: tones.danger.text, fontWeight: '600' },
});
