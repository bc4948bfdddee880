import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { portStateOf } from '#/components/switch/portSigns';
import { hairline, size, space, type Tone, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { speedText } from '#/core/helpers/rates';
import { I18n, numberText } from '#/core/text/I18n';
import { type ShownPort, setPowerDw } from '#/model/switch/panelRows';
import { deviceLinkType } from '#/model/switch/portLinkType';
import { portTitle } from '#/model/switch/portPlace';
import { columnStyles } from './PortColumns';

type Props = {
  port: ShownPort;
  hasPower: boolean;
  /** Its power can be restarted now. If not, a press on the button says why. */
  canRestart: boolean;
  /** The switch is a smart one. */
  isLoq: boolean;
  /** Shows an icon for the kind of device on the port. */
  showsKinds: boolean;
  /** The device on the port needs attention. */
  warns: boolean;
  onRestart: (port: ShownPort) => void;
  onDetails?: (port: ShownPort) => void;
  /** Asks the user whether the linked device was recognised correctly. */
  onConfirmKind?: (port: ShownPort) => void;
  /** The user has confirmed the kind of a device, which is being saved. */
  isSavingKind?: boolean;
};

const stateTones: Record<ReturnType<typeof portStateOf>, Tone> = {
  fast: 'success',
  slow: 'warning',
  free: 'neutral',
  off: 'neutral',
  fault: 'danger',
};

/**
 * An icon for the kind of device on a port, red if the device needs attention. None if the kind isn't known ("weizhi").
 */
function Kind({ port, warns }: Pick<Props, 'port' | 'warns'>) {
  const kind = port.needToCheck && port.status !== 'Down' ? 'needToCheck' : port.deviceType;
  if (!kind || kind === 'weizhi') return null;
  const { deviceIconName, deviceName } = deviceLinkType(kind);
  const color = warns ? Colors.danger5 : Colors.text2;
  return (
    <View role="img" aria-label={[deviceName, warns && I18n.t('devDetail.needsAttention')].filter(Boolean).join(', ')}>
      <Iconfont name={deviceIconName} size={18} color={color} />
    </View>
  );
}

/**
 * A row for one port of a switch: its state, what it sends, and the power that it supplies. A press opens the port's
 * page; buttons restart its power and confirm the kind of the connected device.
 */
export const PortRow = memo(function PortRow(props: Props) {
  const { port, hasPower, canRestart, isLoq, showsKinds, warns } = props;
  const { onRestart, onDetails, onConfirmKind, isSavingKind } = props;
  const t = I18n.t;
  const title = portTitle(port);
  const state = portStateOf(port);
  const isLinked = state === 'fast' || state === 'slow';
  // Smart switches reach further at this speed.
  const isFar = isLoq && port.duplexMode === 'Full' && port.speedConf === '10M';
  const group = Number(port.aggregate_port) > 0 && t('devDetail.gather', { number: port.aggregate_port });
  return (
    <View style={styles.port}>
      <View style={styles.row}>
        <Press disabled={!onDetails} onPress={() => onDetails?.(port)} style={styles.details}>
          <View style={styles.names}>
            <View style={styles.line}>
              <Text style={type.label}>{title}</Text>
              {showsKinds ? <Kind port={port} warns={warns} /> : null}
              {group ? <StatusBadge text={group} /> : null}
              {isFar ? <StatusBadge text={t('devDetail.leapOver')} tone="warning" /> : null}
            </View>
            <Text style={[type.note, { color: tones[stateTones[state]].text }]}>
              {[port.errorMsg || port.LinkName, isLinked && speedText(port.speed)].filter(Boolean).join(' · ')}
            </Text>
            {port.description ? (
              <Text numberOfLines={1} style={type.note}>
                {port.description}
              </Text>
            ) : null}
          </View>
          <Text style={[type.text, columnStyles.outBits]}>{numberText(port.outBits ?? '--')}</Text>
          {hasPower ? <Text style={[type.text, columnStyles.powerUsed]}>{setPowerDw(port.powerUsed)}</Text> : null}
          {hasPower ? <View style={columnStyles.action} /> : null}
          <View style={columnStyles.arrow}>
            {onDetails ? <Iconfont name="youbian" size={18} color={Colors.text3} /> : null}
          </View>
        </Press>
        {hasPower ? (
          <Press
            onPress={() => onRestart(port)}
            aria-label={`${t('switch.rebootPoe')}, ${title}`}
            reach={2}
            style={[columnStyles.action, styles.action]}
          >
            <Iconfont name="restart" size={20} color={canRestart ? Colors.primary5 : Colors.text4} />
          </Press>
        ) : null}
      </View>
      {port.needToCheck && onConfirmKind ? (
        <Press disabled={isSavingKind} onPress={() => onConfirmKind(port)} reach={6} style={styles.confirm}>
          <Text style={[styles.link, isSavingKind && styles.waiting]}>{t('devDetail.confirmKind')}</Text>
        </Press>
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  port: { ...hairline, paddingVertical: space.xs },
  row: { justifyContent: 'center' },
  details: { flexDirection: 'row', alignItems: 'center', gap: space.xs, minHeight: size.row },
  names: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.xs },
  // Lies in the gap that the row leaves before the arrow.
  action: {
    position: 'absolute',
    right: columnStyles.arrow.width + space.xs,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
  },
  confirm: { alignSelf: 'flex-start', paddingBottom: space.s },
  link: { ...type.note, color: Colors.primary5, fontWeight: '600' },
  waiting: { color: Colors.text3 },
});
