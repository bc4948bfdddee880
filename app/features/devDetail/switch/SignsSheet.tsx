import { StyleSheet, View } from 'react-native';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { PortLegend } from '#/components/picture/PortLegend';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { deviceLinkType, type PortLinkType } from '#/model/switch/portLinkType';

type Entries = Parameters<typeof PortLegend>[0]['entries'];

const signs: Entries = [
  { state: 'fast', text: 'devDetail.fast' },
  { state: 'slow', text: 'devDetail.slower' },
  { state: 'free', text: 'devDetail.noLink' },
  { state: 'fault', text: 'devDetail.needsAttention' },
  { state: 'off', text: 'switch.portOff' },
  { mark: 'shanglian', text: 'switch.top' },
  { mark: 'huanlu1', text: 'switch.block' },
  { mark: 'gongdian', text: 'switch.poePower' },
  { mark: 'bugongdian', text: 'switch.powerErr' },
];

const linkTypes: PortLinkType[] = [
  ...(['AP', 'SWITCH', 'CAMERA', 'NVR', 'AC', 'BRIDGE', 'EXIT_ROUTER', 'PC', 'SERVER', 'PRINTER', 'OTHER'] as const),
  'needToCheck',
];

const deviceSigns = (): Entries =>
  linkTypes.map(deviceLinkType).map(({ deviceIconName: mark, deviceName: text }) => ({ mark, text }));

type Props = { isOpen: boolean; onClosed: () => void };

/**
 * A sheet that explains all signs that the picture of a switch can show: states of ports, and kinds of connected
 * devices.
 */
export function SignsSheet({ isOpen, onClosed }: Props) {
  const t = I18n.t;
  const title = t('devDetail.portIconIllustration');
  return (
    <ModalSheet isOpen={isOpen} position="bottom" onClosed={onClosed} label={title}>
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <View style={styles.signs}>
            <PortLegend entries={[...signs.map((sign) => ({ ...sign, text: t(sign.text) })), ...deviceSigns()]} />
          </View>
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({ signs: { padding: space.l, paddingTop: 0, paddingBottom: space.xl } });
