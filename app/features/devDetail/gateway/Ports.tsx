import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import { PortLegend } from '#/components/picture/PortLegend';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Unfold } from '#/components/screen/Unfold';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { type Line, Lines } from './Lines';
import type { ShownPort } from './ports';

type Props = {
  /** As on the panel, null for a gap. */
  rows: (ShownPort | null)[][];
  /** Watts of all ports together. */
  poe?: { used: number | string; left: number | string };
  /** The lines to the Internet. */
  lines: Line[];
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

const watts = (value: number | string) => withUnit(Number.parseFloat(`${value}`) || 0, 'W');

const legend = () =>
  [
    { state: 'fast', text: I18n.t('devDetail.fast') },
    { state: 'slow', text: I18n.t('devDetail.slower') },
    { state: 'free', text: I18n.t('devDetail.noLink') },
    { mark: 'web', text: I18n.t('components.internet') },
    { mark: 'flash', text: I18n.t('devDetail.givesPower') },
  ] as const;

/**
 * Shows a picture of a gateway's ports, the ports in use, and the lines to the Internet. A button lists all ports.
 * Without ports, only the lines are shown.
 */
export function Ports({ rows, poe, lines }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const ports = rows.flat().filter((port) => port !== null);
  if (!ports.length) return <Lines lines={lines} ports={ports} />;
  // Several rows don't hold the ports in the order of their names.
  const listedPorts = rows.length > 1 ? ports.sort((a, b) => a.name.localeCompare(b.name)) : ports;
  // Without the ports of Internet lines: `Lines` shows them.
  const portsInUse = listedPorts.filter(
    ({ name, face }) => face !== 'free' && lines.every((line) => line.name !== name),
  );
  // The legend explains only these.
  const usedSigns = ports.flatMap(({ face, isWan, power }) => [face, isWan && 'web', power && 'flash']);
  return (
    <>
      <Card
        title={t('devDetail.ports')}
        more={poe && t('devDetail.poe', { used: watts(poe.used), left: watts(poe.left) })}
      >
        <PortPanel rows={rows.map((row) => row.map((port) => port && cellOf(port)))} />
        <PortLegend
          entries={legend().filter((entry) => usedSigns.includes('mark' in entry ? entry.mark : entry.state))}
        />
      </Card>
      <Rows>
        {(isOpen ? listedPorts : portsInUse).map(({ name, address, state, power }) => (
          <Row
            key={name}
            title={name}
            note={address}
            value={[state || '–', power && `PoE ${watts(power)}`].filter(Boolean).join(' · ')}
          />
        ))}
        {portsInUse.length < listedPorts.length ? (
          <Unfold
            text={t(isOpen ? 'devDetail.allPutAway' : 'devDetail.viewMore')}
            isOpen={isOpen}
            onPress={() => setOpen(!isOpen)}
          />
        ) : null}
      </Rows>
      <Lines lines={lines} ports={ports} />
    </>
  );
}

const styles = StyleSheet.create({
  vlan: { minWidth: 40, height: 14, borderRadius: 3, paddingHorizontal: 2, alignItems: 'center' },
  vlanText: { ...type.note, fontSize: 9, lineHeight: 14, color: Colors.text1 },
});
