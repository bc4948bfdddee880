import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Poster, type PosterContent } from './Poster';
import { heightOf } from './posterSizes';
import { isClosed, type PosterRow, postersKey } from './posters';
import { Scaled } from './Scaled';
import { readStored } from './useMaterial';

const WIDTH = 150;
const MIN_BUTTONS_WIDTH = 136;

type Props = {
  network: NetworkRecord;
  poster: PosterRow;
  /** False while the Wi-Fi may have another password than `poster`. */
  isCurrent: boolean;
  /** The poster is being deleted. */
  isDeleting: boolean;
  mayDelete: boolean;
  onSave: (content: PosterContent) => void;
  onEdit: () => void;
  onDelete: () => void;
};

/**
 * Shows a Wi-Fi's poster as an entry of a list, with buttons to save it as a picture, to edit and to delete it. If
 * guests can't join the Wi-Fi by a code, says so in place of the poster. Until the Wi-Fi's password is known to be
 * current (`isCurrent`), the poster can't be saved or edited.
 */
export function PosterItem({ network, poster, isCurrent, isDeleting, mayDelete, onSave, onEdit, onDelete }: Props) {
  const t = I18n.t;
  const width = Math.min(WIDTH, useWindowDimensions().width - 5 * space.l - MIN_BUTTONS_WIDTH);
  const query = useRead([...postersKey(network), `${poster.wlanId}`], () =>
    readStored({ network, selectWifi: poster }, 'qrCode'),
  );
  const { material, picture } = query.data ?? {};
  const content: PosterContent = {
    network,
    selectWifi: poster,
    selectTmp: material?.materialNote ?? poster.confTemplate,
    slogan: material?.materialTitle,
    imageLogo: picture,
  };
  /** Guests couldn't join the Wi-Fi by this code. */
  const isLocked = isClosed(poster);
  /**
   * Draws the poster; or says that guests can't join the Wi-Fi by a code, or that the poster is still being read, or
   * offers to read it again.
   */
  const drawPoster = () => {
    if (isLocked) return <Text style={styles.locked}>{t('scanConnectWifi.noCommonPassword')}</Text>;
    if (query.data) {
      return (
        <Scaled width={WIDTH} height={heightOf(WIDTH)} to={width}>
          <Poster {...content} size="small" />
        </Scaled>
      );
    }
    if (!query.error || query.isFetching) return <ActivityIndicator />;
    return (
      <Button type="text" onPress={() => void query.refetch()}>
        {t('common.retry')}
      </Button>
    );
  };
  const askToDelete = () =>
    ask({
      title: t('common.notice'),
      message: t('scanConnectWifi.sureDeleteConfHint'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('common.delete'), style: 'danger', onPress: onDelete },
      ],
    });
  return (
    <View style={styles.item}>
      <View style={[styles.place, { width, height: heightOf(width) }]}>{drawPoster()}</View>
      <View style={styles.side}>
        <Text role="heading" style={type.name}>
          {poster.ssidName}
        </Text>
        <Button type="primary" disabled={!isCurrent || !query.data || isLocked} onPress={() => onSave(content)}>
          {t('scanConnectWifi.savePicture')}
        </Button>
        <Button disabled={!isCurrent || isLocked} onPress={onEdit}>
          {t('scanConnectWifi.customize')}
        </Button>
        <Button type="text" loading={isDeleting} disabled={!mayDelete} textStyle={styles.delete} onPress={askToDelete}>
          {t('common.delete')}
        </Button>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  item: { flexDirection: 'row', gap: space.l },
  place: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.line4 },
  locked: { ...type.note, textAlign: 'center', padding: space.s },
  side: { flex: 1, gap: space.s },
  delete: { color: Colors.danger5 },
});
