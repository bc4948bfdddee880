import { type Ref, useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Press } from '#/components/kit/Press';
import { fill } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { Ground, Stand, Title } from './PosterArt';
import { drawPosterCode, ScanConnectQrText } from './posterCode';
import { heightOf, type PosterSize, posterSizes, type Template } from './posterSizes';

export type PosterPicture = { path: string };

export type PosterContent = {
  network: NetworkRecord;
  selectWifi: Ssid;
  selectTmp?: string;
  slogan?: string;
  imageLogo?: PosterPicture;
};

type Props = PosterContent & {
  size?: PosterSize;
  ref?: Ref<View>;
  /** Gets whether the whole poster is drawn, so that a picture can be taken. */
  onReady?: (isReady: boolean) => void;
};

/** Takes any name but "simple" for the other layout. */
export const templateOf = (name?: string): Template => (name === 'simple' ? 'simple' : 'cartoon');

/** A poster with a code by which guests join the Wi-Fi. */
export function Poster({ network, selectWifi, selectTmp, slogan, imageLogo, size = 'full', ref, onReady }: Props) {
  const template = templateOf(selectTmp);
  const isSimple = template === 'simple';
  const sizes = posterSizes[template][size];
  const { width, margin, title, art, frame, code, badge, logo } = sizes;
  const height = heightOf(width);
  const strip = { width: 0.6 * width, height: (0.6 * width * 47) / 421 };

  const text = ScanConnectQrText(selectWifi, network);
  const drawn = useRead(['posterCode', text], () => drawPosterCode(text));
  const [shownCode, setShownCode] = useState('');
  const [shownLogo, setShownLogo] = useState('');
  const [lostLogo, setLostLogo] = useState('');
  const isReady = !!drawn.data && shownCode === text && (!imageLogo || shownLogo === imageLogo.path);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change is told
  useEffect(() => onReady?.(isReady), [isReady]);

  const codeFrame = (
    <View style={[styles.frame, { width: frame, height: frame, marginTop: sizes.above }]}>
      {drawn.data ? (
        <Image
          source={drawn.data}
          onLoad={() => setShownCode(text)}
          style={{ width: code, height: code, marginTop: (frame - code) / 2 }}
        />
      ) : null}
      {drawn.isFetching && !drawn.data ? (
        <View style={styles.busy}>
          <ActivityIndicator />
        </View>
      ) : null}
      {drawn.error && !drawn.isFetching ? (
        <Press
          aria-label={I18n.t('scanConnectWifi.drawAgain')}
          onPress={() => void drawn.refetch()}
          style={[fill, styles.again]}
        >
          <Iconfont name="refresh" size={size === 'full' ? 28 : 20} color={Colors.primary5} />
          {size === 'full' ? <Text style={styles.againText}>{I18n.t('scanConnectWifi.drawAgain')}</Text> : null}
        </Press>
      ) : null}
      {drawn.data ? (
        <View
          style={[
            styles.badge,
            { width: badge.size, height: badge.size, top: (frame - badge.size) / 2, left: (frame - badge.size) / 2 },
          ]}
        >
          <Iconfont name="wifi_y" size={badge.glyph} color={Colors.bg3} />
        </View>
      ) : null}
    </View>
  );
  return (
    <View
      ref={ref}
      collapsable={false}
      aria-label={I18n.t('scanConnectWifi.posterOf', { name: selectWifi.ssidName })}
      style={[styles.canvas, { width, height, padding: margin }]}
    >
      {isSimple ? <Ground width={width} height={height} style={styles.ground} /> : null}
      <View style={[styles.panel, !isSimple && styles.paper]}>
        <View style={{ marginTop: title.above }}>
          <Title {...strip} color={isSimple ? Colors.bg3 : Colors.primary5} />
        </View>
        {art ? (
          <View style={[styles.art, { width: art.width, height: art.height, marginTop: art.above }]}>
            <Stand width={art.width} height={art.height} style={styles.ground} />
            <View style={{ position: 'absolute', right: art.right, bottom: art.bottom }}>{codeFrame}</View>
          </View>
        ) : (
          codeFrame
        )}
        {imageLogo ? (
          <View style={{ width: logo.width, height: logo.height, marginTop: logo.above }}>
            {lostLogo === imageLogo.path ? (
              <Press
                reach={12}
                aria-label={I18n.t('scanConnectWifi.logoAgain')}
                onPress={() => setLostLogo('')}
                style={[fill, styles.again, styles.logoAgain]}
              >
                <Iconfont name="refresh" size={logo.height} color={Colors.primary5} />
              </Press>
            ) : (
              <Image
                source={{ uri: imageLogo.path }}
                resizeMode="contain"
                onLoad={() => setShownLogo(imageLogo.path)}
                onError={() => setLostLogo(imageLogo.path)}
                style={{ width: logo.width, height: logo.height }}
              />
            )}
          </View>
        ) : null}
        {slogan ? (
          <Text
            numberOfLines={1}
            allowFontScaling={false}
            style={{
              marginTop: sizes.slogan.above,
              fontSize: sizes.slogan.text,
              lineHeight: sizes.slogan.text * 1.4,
              opacity: 0.6,
              color: isSimple ? Colors.bg3 : Colors.text2,
            }}
          >
            {slogan}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  canvas: { overflow: 'hidden', backgroundColor: Colors.primary5 },
  ground: { position: 'absolute', top: 0, left: 0 },
  panel: { flex: 1, alignItems: 'center' },
  paper: { backgroundColor: Colors.bg3 },
  art: { overflow: 'hidden' },
  frame: { alignItems: 'center', overflow: 'hidden', backgroundColor: Colors.bg3 },
  busy: { ...fill, alignItems: 'center', justifyContent: 'center' },
  again: { alignItems: 'center', justifyContent: 'center', gap: 4 },
  logoAgain: { backgroundColor: Colors.bg3 },
  againText: { fontWeight: '400', fontSize: 12, color: Colors.primary5 },
  badge: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 50,
    backgroundColor: Colors.success5,
  },
});
