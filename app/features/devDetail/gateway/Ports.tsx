import { StyleSheet, Text, View } from 'react-native';
import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import { PortLegend } from '#/components/picture/PortLegend';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, numberText } from '#/core/text/I18n';
import type { ShownPort } from './ports';

type Props = {
  /** As on the panel, null for a gap. */
  rows: (ShownPort | null)[][];
  /** Watts in all. */
  poe?: { used: number | string; left: number | string };
};

const cellOf = (port: ShownPort): PanelCell => {
  const { name, isWan, fibre, face, state, power, vlan } = port;
  return {
    name,
    fibre,
    state: face,
    label: state,
    marks: [...(isWan ? (['web'] as const) : []), ...(power ? (['flash'] as const) : [])],
    above: vlan ? (
      <View style={[styles.vlan, { backgroundColor: vlan.color }]}>
        <Text style={styles.vlanText}>{vlan.id === '0' ? '' : `VLAN ${vlan.id}`}</Text>
      </View>
    ) : undefined,
  };
};

const watts = (value: number | string) => `${numberText(Number.parseFloat(`${value}`) || 0)} W`;

const legend = () =>
  [
    { state: 'fast', text: I18n.t('devDetail.fast') },
    { state: 'slow', text: I18n.t('devDetail.slower') },
    { state: 'free', text: I18n.t('devDetail.noLink') },
    { mark: 'web', text: I18n.t('components.internet') },
    { mark: 'flash', text: I18n.t('devDetail.givesPower') },
  ] as const;

/** The front panel with what its colours mean, and its ports one by one. */
export function Ports({ rows, poe }: Props) {
  const t = I18n.t;
  const ports = rows.flat().filter((port) => port !== null);
  if (!ports.length) return null;
  const listed = rows.length > 1 ? ports.sort((a, b) => a.name.localeCompare(b.name)) : ports;
  const givesPower = ports.some(({ power }) => power);
  return (
    <>
      <Card
        title={t('devDetail.ports')}
        more={poe && t('devDetail.poe', { used: watts(poe.used), left: watts(poe.left) })}
      >
        <PortPanel rows={rows.map((row) => row.map((port) => port && cellOf(port)))} />
        <PortLegend entries={legend().filter((entry) => !('mark' in entry) || entry.mark === 'web' || givesPower)} />
      </Card>
      <Rows>
        {listed.map(({ name, address, state, power }) => (
          <Row
            key={name}
            title={name}
            note={address}
            value={[state || '–', power && `PoE ${watts(power)}`].filter(Boolean).join(' · ')}
          />
        ))}
      </Rows>
    </>
  );
}

const styles = StyleSheet.create({
  vlan: { minWidth: 40, height: 14, borderRadius: 3, paddingHorizontal: 2, alignItems: 'center' },
  vlanText: { ...type.note, fontSize: 9, lineHeight: 14, color: Colors.text1 },
});
