/*
 * Draws a Wi-Fi's poster in one of two layouts and tells its owner when all pictures on it have
 * loaded. `Poster` makes the code's text from the Wi-Fi, reads the picture of that text and hands
 * the query to `CodeFrame`, which shows it, a wait or a retry. `CodeFrame` and `Logo` report each
 * loaded image, and `Poster` remembers for which text and path that was. Readiness is worked out
 * from these on each render, so it is lost again as soon as the text or the logo changes.
 */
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
import { heightOf, type PosterSize, posterSizes, type Sizes, type Template } from './posterSizes';

/**
 * The path is used as an image `uri`, and also as the logo's identity when loads and failures are
 * remembered.
 */
export type PosterPicture = { path: string };

export type PosterContent = {
  network: NetworkRecord;
  selectWifi: Ssid;
  selectTmp?: string;
  /**
   * Takes one line and is cut off if longer. The system's font size doesn't affect it, so the
   * poster's proportions stay the same.
   */
  slogan?: string;
  /**
   * Without a logo no room is kept for it, and `onReady` doesn't wait for one.
   */
  imageLogo?: PosterPicture;
};

type Props = PosterContent & {
  size?: PosterSize;
  /**
   * Points to the outermost view. `collapsable={false}` there keeps React Native from flattening
   * it away, so there is a native view of which a picture can be taken.
   */
  ref?: Ref<View>;
  /** Gets whether the whole poster is drawn, so that a picture can be taken. */
  onReady?: (isReady: boolean) => void;
};

/** Takes any name but "simple" for the other layout. */
export const templateOf = (name?: string): Template => (name === 'simple' ? 'simple' : 'cartoon');

type CodeProps = {
  sizes: Sizes;
  /**
   * In "full" the retry button has a text and a larger icon. In other sizes only the icon is
   * shown, and the text remains as its `aria-label`.
   */
  size: PosterSize;
  /** Reads the picture of the code from the cloud. */
  codeQuery: { data?: { uri: string }; isFetching: boolean; error: unknown; refetch: () => unknown };
  /**
   * Called when the image has loaded, which is later than the arrival of `data`.
   */
  onShown: () => void;
};

/**
 * The square with a poster's code and a Wi-Fi symbol in its middle. If the code can't be read, a button tries again.
 */
function CodeFrame({ sizes: { above, frame, code, badge }, size, codeQuery, onShown }: CodeProps) {
  // During a retry `isFetching` hides the button and, as long as there is no `data`, shows the
  // activity indicator in its place.
  const { data, isFetching, error, refetch } = codeQuery;
  // Frame and badge are both square, so one offset serves for top and left: a badge of 30 in a
  // frame of 100 starts at 35.
  const badgeOffset = (frame - badge.size) / 2;
  return (
    <View style={[styles.frame, { width: frame, height: frame, marginTop: above }]}>
      {data ? (
        <Image source={data} onLoad={onShown} style={{ width: code, height: code, marginTop: (frame - code) / 2 }} />
      ) : null}
      {isFetching && !data ? (
        <View style={styles.busy}>
          <ActivityIndicator />
        </View>
      ) : null}
      {error && !isFetching ? (
        <Press
          aria-label={I18n.t('scanConnectWifi.drawAgain')}
          onPress={() => void refetch()}
          style={[fill, styles.again]}
        >
          <Iconfont name="refresh" size={size === 'full' ? 28 : 20} color={Colors.primary5} />
          {size === 'full' ? <Text style={styles.againText}>{I18n.t('scanConnectWifi.drawAgain')}</Text> : null}
        </Press>
      ) : null}
      {data ? (
        <View style={[styles.badge, { width: badge.size, height: badge.size, top: badgeOffset, left: badgeOffset }]}>
          <Iconfont name="wifi_y" size={badge.glyph} color={Colors.bg3} />
        </View>
      ) : null}
    </View>
  );
}

type LogoProps = { path: string; sizes: Sizes['logo']; onShown: () => void };

/** The logo on a poster. If it can't be loaded, a button tries again. */
function Logo({ path, sizes: { width, height, above }, onShown }: LogoProps) {
  // Holds the path that failed, not just a flag, so a different logo is tried at once. Resetting
  // it brings back the `Image`, which then loads again.
  const [failedPath, setFailedPath] = useState('');
  return (
    <View style={{ width, height, marginTop: above }}>
      {failedPath === path ? (
        <Press
          reach={12}
          aria-label={I18n.t('scanConnectWifi.logoAgain')}
          onPress={() => setFailedPath('')}
          style={[fill, styles.again, styles.logoAgain]}
        >
          <Iconfont name="refresh" size={height} color={Colors.primary5} />
        </Press>
      ) : (
        <Image
          source={{ uri: path }}
          resizeMode="contain"
          onLoad={onShown}
          onError={() => setFailedPath(path)}
          style={{ width, height }}
        />
      )}
    </View>
  );
}

/**
 * Draws a poster with a code by which guests join the Wi-Fi `selectWifi`, in the layout `selectTmp`, with the user's
 * slogan and logo. `onReady` gets whether all of it is drawn.
 */
export function Poster({ network, selectWifi, selectTmp, slogan, imageLogo, size = 'full', ref, onReady }: Props) {
  // A missing or unknown name has to become one of the two layouts before `posterSizes` is looked
  // up with it: `undefined` gives "cartoon".
  const template = templateOf(selectTmp);
  const isSimple = template === 'simple';
  const sizes = posterSizes[template][size];
  // If the sizes have no `art`, the code stands directly in the panel. Otherwise it is placed over
  // `Stand`, measured from the right and bottom edges of the drawing.
  const { width, margin, title, art, logo } = sizes;
  const height = heightOf(width);
  // The picture of the title is 421 wide and 47 high.
  const titleSize = { width: 0.6 * width, height: (0.6 * width * 47) / 421 };

  // Serves both as part of the query's key and as the content to draw, so a changed text leads to
  // a read of its own.
  const text = ScanConnectQrText(selectWifi, network);
  const codeQuery = useRead(['posterCode', text], () => drawPosterCode(text));
  // The text whose code was last loaded on screen. A plain flag would stay true after the text
  // changed, and the poster would count as drawn with the old code.
  const [shownCode, setShownCode] = useState('');
  const [shownLogo, setShownLogo] = useState('');
  // Needs the code's data, the loaded image of just this text and, if there is a logo, the loaded
  // image of just this path. A logo that failed keeps this false until a retry succeeds or the
  // logo is changed or removed.
  const isReady = !!codeQuery.data && shownCode === text && (!imageLogo || shownLogo === imageLogo.path);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change is told
  useEffect(() => onReady?.(isReady), [isReady]);

  // Made once here because it goes to one of two places below, depending on `art`.
  const codeFrame = <CodeFrame {...{ sizes, size, codeQuery }} onShown={() => setShownCode(text)} />;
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
          <Title {...titleSize} color={isSimple ? Colors.bg3 : Colors.primary5} />
        </View>
        {art ? (
          <View style={[styles.art, { width: art.width, height: art.height, marginTop: art.above }]}>
            <Stand width={art.width} height={art.height} style={styles.ground} />
            <View style={{ position: 'absolute', right: art.right, bottom: art.bottom }}>{codeFrame}</View>
          </View>
        ) : (
          codeFrame
        )}
        {imageLogo ? <Logo path={imageLogo.path} sizes={logo} onShown={() => setShownLogo(imageLogo.path)} /> : null}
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

/**
 * `ground` is positioned absolutely, so the canvas's padding doesn't move it and the background
 * reaches the poster's edges. In the cartoon layout the padding instead leaves a border of the
 * canvas's colour around `paper`.
 */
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
