import { Text, View } from 'react-native';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { ModalSheet } from '../overlay/ModalSheet';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { IconTile } from '../screen/IconTile';

import { ChooseHead, type ChooseProps, chooseStyles as styles } from './ChooseHead';

/** The earlier form of the same question. */
export function ChooseProjectMethodOld({ isOpen, onClosed, _tabCreateOrScan }: ChooseProps) {
  const title = I18n.t('projectV2.pleaseSelectAddWay');
  const cards = [
    { way: 'scan', icon: 'saoma', name: 'projectV2.sweepCode', note: 'projectV2.noApUsed' },
    { way: 'create', icon: 'wifipeizhi_new', name: 'projectV2.connWifiAdd', note: 'projectV2.includeApUsed' },
  ] as const;
  return (
    <ModalSheet
      isOpen={isOpen}
      position="bottom"
      coverScreen
      backdropOpacity={0.3}
      swipeToClose={false}
      onDismiss={onClosed}
      label={title}
      style={styles.oldSheet}
    >
      <ChooseHead title={title} onClose={onClosed} />
      <View style={styles.cards}>
        {cards.map(({ way, icon, name, note }) => (
          <Press key={way} onPress={() => _tabCreateOrScan?.(way)} style={styles.card} pressedStyle={styles.pressed}>
            <IconTile name={icon} size={56} round />
            <Text style={styles.name}>{I18n.t(name)}</Text>
            <Text style={styles.way}>{I18n.t(note)}</Text>
            {way === 'create' && Constant.isIntlVersion() ? (
              <Picture source={getImage('ovraNetwork')} style={styles.small} />
            ) : null}
          </Press>
        ))}
      </View>
    </ModalSheet>
  );
}
