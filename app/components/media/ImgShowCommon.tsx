import { type RefObject, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n, withUnit } from '#/core/text/I18n';
import { isIphoneXLater, platformName } from '#/platform/phone';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { Floating } from '../overlay/Floating';
import { useDialog } from '../overlay/useDialog';
import { fill, noOutline, space } from '../theme';
import { downloadImgCommon } from './downloadImgCommon';
import { PictureStrip } from './PictureStrip';

type Props = {
  imgUrlArray: string[];
  /** `index`: the picture to begin with. */
  extendParams?: { index?: number | string } | null;
  /** Shows the viewer before its pictures are known, with `txt` in their place. */
  visible?: boolean;
  txt?: string;
  coverScreen?: boolean;
  /** The web page below. Its films are paused. */
  myRef?: RefObject<{ injectJavaScript: (script: string) => void } | null>;
  shareWxImgFile?: (url: string) => void;
  onShowImgClose?: () => void;
};

const PAUSE_FILMS_SCRIPT = "document.querySelectorAll('video, audio').forEach((film) => film.pause())";

const buttonsTop = () => {
  if (platformName === 'android') return 20;
  return isIphoneXLater() ? 60 : 40;
};

/** Shows a download's progress in every open viewer. */
const showProgress = (text: string) => void store.dispatch(appActions.setDowmProNumber(text));

/** Saves a picture to the phone's album. */
const save = async (url: string) => {
  showProgress('0 %');
  const isSaved = await downloadImgCommon(url, undefined, (received, total) => {
    if (total) showProgress(withUnit(Math.round((100 * received) / total), '%'));
  });
  showProgress('');
  if (isSaved) toast.showCenterTips(I18n.t('components.pictureSaved'));
};

/**
 * Shows pictures over the whole screen, with buttons that close the viewer, save the picture in front and share it.
 * Pauses the films of the web page below (`myRef`).
 */
function Viewer({ imgUrlArray, extendParams, txt = 'LOADING', shareWxImgFile, onShowImgClose, myRef }: Props) {
  const { width, height } = useWindowDimensions();
  const box = useRef<View>(null);
  useDialog(box);
  useEffect(() => myRef?.current?.injectJavaScript(PAUSE_FILMS_SCRIPT), [myRef]);
  const [chosenIndex, setChosenIndex] = useState(() => Number(extendParams?.index) || 0);
  const index = Math.max(Math.min(chosenIndex, imgUrlArray.length - 1), 0);
  const progress = useSelector((state: StoreState) => state.webViewCommon.downProNumber);
  const url = imgUrlArray[index];
  return (
    <View ref={box} role="dialog" aria-label={I18n.t('components.pictures')} tabIndex={-1} style={styles.page}>
      {url ? (
        <PictureStrip pictures={imgUrlArray} frame={{ width, height }} index={index} onIndex={setChosenIndex} />
      ) : (
        <Text style={styles.waiting}>{txt}</Text>
      )}
      <View style={[styles.buttons, { top: buttonsTop() }]} pointerEvents="box-none">
        <Press aria-label={I18n.t('components.close')} onPress={onShowImgClose} reach={4} style={styles.button}>
          <Iconfont name="guanbi" size={22} color={Colors.white} />
        </Press>
        <View style={styles.gap} />
        {url ? (
          <Press disabled={!!progress} onPress={() => void save(url)} reach={4} style={[styles.button, styles.wide]}>
            <Iconfont name="download" size={20} color={Colors.white} />
            <Text style={styles.word}>{I18n.t('common.save')}</Text>
          </Press>
        ) : null}
        {url && shareWxImgFile ? (
          <Press
            aria-label={I18n.t('components.share')}
            onPress={() => shareWxImgFile(url)}
            reach={4}
            style={styles.button}
          >
            <Iconfont name="share" size={20} color={Colors.white} />
          </Press>
        ) : null}
      </View>
      {imgUrlArray.length > 1 ? (
        <Text style={[styles.note, styles.counter]} pointerEvents="none">
          {`${index + 1} / ${imgUrlArray.length}`}
        </Text>
      ) : null}
      {progress ? (
        <View style={styles.middle} pointerEvents="none">
          <Text style={[styles.note, { minWidth: width / 3 }]}>{progress}</Text>
        </View>
      ) : null}
    </View>
  );
}

/** Shows pictures over the whole screen, to zoom, share and save. */
export function ImgShowCommon(props: Props) {
  if (!props.visible && !props.imgUrlArray.length) return null;
  const close = () => {
    props.onShowImgClose?.();
    return true;
  };
  return (
    <Floating onBack={close} overAll={props.coverScreen}>
      <Viewer {...props} />
    </Floating>
  );
}

const white = { color: Colors.white, fontWeight: '400', fontSize: 20, lineHeight: 26 } as const;

const styles = StyleSheet.create({
  page: { ...fill, ...noOutline, backgroundColor: '#0B0F18' },
  waiting: { ...white, margin: 'auto' },
  buttons: { position: 'absolute', left: 20, right: 20, flexDirection: 'row', gap: 20 },
  gap: { flex: 1 },
  button: {
    minWidth: 40,
    height: 40,
    flexDirection: 'row',
    gap: 6,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    borderWidth: 1,
    borderColor: Colors.white,
    backgroundColor: 'rgba(0, 0, 0, 0.4)',
  },
  wide: { minWidth: 110, paddingHorizontal: space.m },
  word: { color: Colors.white, fontWeight: '400', fontSize: 14, lineHeight: 20 },
  counter: { position: 'absolute', bottom: 20, alignSelf: 'center' },
  middle: { ...fill, alignItems: 'center', justifyContent: 'center' },
  note: {
    ...white,
    height: 30,
    lineHeight: 30,
    paddingHorizontal: space.m,
    textAlign: 'center',
    borderRadius: 10,
    overflow: 'hidden',
    backgroundColor: 'rgba(0, 0, 0, 0.4)',
  },
});
