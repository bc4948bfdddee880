import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { PortLegend } from '#/components/picture/PortLegend';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';

/** The colours of the lines under ports that are in use. */
export const portLines = { taken: Colors.primary5, managed: Colors.warning5 };

const meanings = {
  taken: 'renderPortSelector.onlineOtherBusiness',
  managed: 'renderPortSelector.onlineTolvarDevice',
};

type Named = { productClass?: string; name?: unknown; aliasName?: string; serialNumber: string };

/** Returns a device's model and name, or only the model if both are the same. */
export const deviceTitle = ({ productClass, name, aliasName }: Named) =>
  [...new Set([productClass, name || aliasName])].filter(Boolean).join('_');

type Props = {
  device: Named;
  title?: string;
  /** How many of its ports are chosen. */
  count?: number;
  /** Hides the ports, or shows them again. */
  onFold?: () => void;
  isOpen?: boolean;
  /** A button in place of the arrow. */
  action?: ReactNode;
  /** Which lines its ports have. */
  lines: (keyof typeof portLines)[];
  children: ReactNode;
};

/**
 * Shows a device, how many of its ports are chosen, and below it the ports themselves, which `onFold` hides or shows.
 * `action`: a button in place of the arrow for that.
 */
export function PortCard({ device, title, count, onFold, isOpen = true, action, lines, children }: Props) {
  return (
    <Rows>
      <DeviceRow
        device={device}
        name={title ?? deviceTitle(device)}
        notes={[
          labelled('SN', device.serialNumber),
          count === undefined ? undefined : (
            <Text key="count" style={styles.count}>
              {I18n.t('renderPortSelector.portsChosen', { count })}
            </Text>
          ),
        ]}
        control={action}
        unfolded={onFold && !action ? isOpen : undefined}
        onPress={action ? undefined : onFold}
      />
      {isOpen ? (
        <View style={styles.ports}>
          {children}
          <PortLegend
            entries={[
              // Chosen ports are blue, and so is the line of those that are taken: the legend tells them apart.
              { state: 'free', chosen: true, text: I18n.t('renderPortSelector.chosen') },
              ...lines.map((name) => ({ line: portLines[name], text: I18n.t(meanings[name]) })),
            ]}
          />
        </View>
      ) : null}
    </Rows>
  );
}

const styles = StyleSheet.create({
  count: { ...type.note, fontWeight: '600', color: Colors.text1 },
  ports: { gap: space.m, paddingHorizontal: space.l, paddingBottom: space.l },
});
