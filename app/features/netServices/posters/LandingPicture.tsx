import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import type { Drawing } from '#/components/picture/drawing';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { radius } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { PosterPicture } from './Poster';
import { heightOf } from './posterSizes';

const WIDTH = 300;

/** The pages that a guest sees after scanning: one if he is connected, the other if not. */
export type LandingKind = 'conSuccess' | 'conFail';

const offline: Drawing = { kind: 'one', icon: 'wifi-off', tone: 'warning' };

const drawingOf = (kind: LandingKind) =>
  kind === 'conFail' ? offline : getImage(I18n.t('SceneScanConnectWifiImgPath.SceneScanConnectWifi_connectSuccess'));

/** `children`: a button over the picture. */
type Props = { kind: LandingKind; picture?: PosterPicture; children?: ReactNode };

/** The picture on such a page: the user's own, or the default. */
export const LandingPicture = ({ kind, picture, children }: Props) => (
  <View style={styles.picture}>
    {picture ? (
      <Image source={{ uri: picture.path }} resizeMode="contain" style={styles.own} />
    ) : (
      <Picture source={drawingOf(kind)} style={styles.ours} />
    )}
    {children}
  </View>
);

const styles = StyleSheet.create({
  picture: {
    alignSelf: 'center',
    width: WIDTH,
    height: heightOf(WIDTH),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.card,
    overflow: 'hidden',
    backgroundColor: Colors.bg3,
  },
  own: { width: '100%', height: '100%' },
  ours: { width: 200 },
});
