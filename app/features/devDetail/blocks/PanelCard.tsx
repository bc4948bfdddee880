import { type ReactNode, useMemo } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { PortLegend } from '#/components/picture/PortLegend';
import { Card } from '#/components/screen/Card';
import { legendOf, portMarksOf, portStateOf } from '#/components/switch/portSigns';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { flatten, type ShownPort, type ShownSocket } from '#/model/switch/panelRows';

export type PanelHead = {
  portNumber: number;
  /** Called when the number of ports is pressed. */
  clickBan?: () => void;
  /** Explains all signs of the panel. */
  isShowTips?: () => void;
};

type Props = PanelHead & { rows: ShownSocket[][]; children?: ReactNode };

/**
 * Draws a card around the picture of a switch's ports (`children`), with the number of ports above it and a legend
 * below. The legend only explains the signs in this picture (`rows`), without those of connected devices: they are read
 * later, and new entries would push down the page. A link above leads to the legend of all signs.
 */
export function PanelCard({ portNumber, clickBan: onPressCount, isShowTips: explainAllSigns, rows, children }: Props) {
  const t = I18n.t;
  // A press on a port doesn't change it.
  const legend = useMemo(() => {
    const ports = flatten<ShownPort>(rows).map((port) => ({
      state: portStateOf(port),
      marks: portMarksOf(port),
    }));
    return <PortLegend entries={legendOf(ports)} />;
  }, [rows]);
  const count = <Text style={styles.count}>{t('devDetail.portCount', { count: portNumber })}</Text>;
  const pressableCount = onPressCount && (
    <Press onPress={onPressCount} reach={10}>
      {count}
    </Press>
  );
  const link = explainAllSigns && (
    <Press onPress={explainAllSigns} reach={12} role="button">
      <Text style={styles.link}>{t('devDetail.portIconIllustration')}</Text>
    </Press>
  );
  return (
    <Card badge={pressableCount ?? count} more={link}>
      {children}
      {legend}
    </Card>
  );
}

const styles = StyleSheet.create({
  count: type.header,
  link: { ...type.text, color: Colors.primary5 },
});
