import { ScrollView, StyleSheet } from 'react-native';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space } from '#/components/theme';
import { I18n, withUnit } from '#/core/text/I18n';
import type { WifiEntry } from '#/platform/wifi';
import { setFrequency } from './accessPoints';

type Props = { currentScanRoamingData: WifiEntry[]; closeRoamModal: () => void };

/**
 * Opens a sheet with the Wi-Fis that the phone has heard in a scan, the strongest first. It is closed if there are
 * none.
 */
export function ScanSheet({ currentScanRoamingData, closeRoamModal }: Props) {
  const title = I18n.t('netRoaming.heard');
  return (
    <ModalSheet isOpen={currentScanRoamingData.length > 0} position="bottom" label={title} onDismiss={closeRoamModal}>
      <SheetHead title={title} onClose={closeRoamModal} />
      <ScrollView contentContainerStyle={styles.list}>
        <Rows>
          {[...currentScanRoamingData]
            .sort((a, b) => b.level - a.level)
            .map(({ SSID, BSSID, level, frequency }) => (
              <Row
                key={BSSID}
                title={SSID}
                note={[BSSID, setFrequency(frequency)].filter(Boolean).join(' · ')}
                value={withUnit(level, 'dBm')}
              />
            ))}
        </Rows>
      </ScrollView>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({ list: { padding: space.l, paddingTop: 0 } });
