import { Text, View } from 'react-native';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { ModalSheet } from '../overlay/ModalSheet';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { type } from '../theme';

import { ChooseHead, type ChooseProps, chooseStyles as styles } from './ChooseHead';

/** Asks, at the start of a new project, how its devices are to be added. A choice does not close it. */
export function ChooseProjectMethod({ isOpen, onClosed, _tabCreateOrScan }: ChooseProps) {
  const scan = () => {
    trackEvent(eventRecords.evClickScanToAdd3, { nowHasProject: false });
    _tabCreateOrScan?.('scan');
  };
  const connect = () => {
    trackEvent(eventRecords.evClickConnectWiFiToAdd3, { nowHasProject: false });
    _tabCreateOrScan?.('create');
  };
  const explain = () => {
    onClosed?.();
    navigate('Difference', { onPressScanToAdd: scan, onPressConnectToAdd: connect, onClosed });
    trackEvent(eventRecords.evClickDifference3, { nowHasProject: true });
  };
  const cards = [
    { answer: 'createNet3.no', way: 'createNet3.scanQRCode', picture: 'scanAdd', choose: scan },
    { answer: 'createNet3.yes', way: 'createNet3.connectToWiFi', picture: 'sonAdd', choose: connect },
  ];
  const title = I18n.t('createNet3.addNewProject');
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      coverScreen
      backdropOpacity={0.3}
      swipeToClose={false}
      onDismiss={onClosed}
      label={title}
      style={styles.sheet}
    >
      <ChooseHead title={title} onClose={onClosed} onHelp={explain} />
      <Text style={styles.question}>{I18n.t('createNet3.haveVanloAP')}</Text>
      <View style={styles.cards}>
        {cards.map(({ answer, way, picture, choose }) => (
          <Press key={way} onPress={choose} style={styles.card} pressedStyle={styles.pressed}>
            <Picture source={getImage(picture)} style={styles.picture} />
            <Text style={type.name}>{I18n.t(answer)}</Text>
            <Text style={styles.way}>{I18n.t(way)}</Text>
          </Press>
        ))}
      </View>
    </ModalSheet>
  );
}
