import { useState } from 'react';
import { Image, type ImageStyle, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { tell } from '#/components/overlay/tell';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { PICK_INVALID } from '#/platform/imagePicker';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { pickPictures } from './pickPictures';

export type UploadPicture = { uri: string; name: string; mime: string; size: number };

const MIN_LIMIT_FOR_HALF_QUALITY = 3 * 1024 * 1024;

type Props = {
  multiple?: boolean;
  /** What the tile shows at first. */
  initial?: UploadPicture;
  /** In bytes. */
  sizeLimit?: number;
  /** Gets the picture, or an empty record when it was removed. */
  onImgUpload?: (picture: UploadPicture | Record<string, never>) => void;
  imgStyle?: StyleProp<ImageStyle>;
  imgDelete?: StyleProp<ViewStyle>;
  addIconName?: string;
  addIconSize?: number;
  addIconColor?: string;
  containerStyle?: StyleProp<ViewStyle>;
};

/**
 * A tile with which the user adds, changes or removes one picture. If he picks several, it keeps the first.
 * `onImgUpload` gets the picture, or an empty object when it is removed.
 */
export function ImageUploader({
  multiple = false,
  initial,
  sizeLimit = 5 * 1024 * 1024,
  onImgUpload,
  imgStyle,
  imgDelete,
  addIconName = 'zengjia',
  addIconSize = 36,
  addIconColor = '#808080',
  containerStyle,
}: Props) {
  const [picture, setPicture] = useState(initial);

  /** Lets the user choose a picture, and tells him why if it can't be used. */
  const pick = async () => {
    try {
      const words = { noPicture: I18n.t('Partner.error1'), tooLarge: I18n.t('Partner.error2') };
      // Newer phones' photographs have 2 to 4 MB with half the quality.
      const quality = sizeLimit < MIN_LIMIT_FOR_HALF_QUALITY ? 0.25 : 0.5;
      const [pickedImage] = await pickPictures({ multiple, sizeLimit, words, quality });
      if (!pickedImage) return;
      const { uri, name, mime, size } = pickedImage;
      const newPicture = { uri, name, mime, size };
      setPicture(newPicture);
      onImgUpload?.(newPicture);
    } catch (error) {
      // The phone's own picker is still closing.
      await commonDelay(500);
      const { message } = error as Error;
      tell('common.notice', message === PICK_INVALID ? I18n.t('deliveryReport.fileNotFound') : message);
    }
  };
  const remove = () => {
    setPicture(undefined);
    onImgUpload?.({});
  };

  return (
    <View style={styles.row}>
      <View>
        <Press
          onPress={pick}
          aria-label={I18n.t(picture ? 'components.changePicture' : 'components.addPicture')}
          style={[styles.tile, containerStyle]}
        >
          {picture ? (
            <Image source={{ uri: picture.uri }} style={[styles.picture, imgStyle]} />
          ) : (
            <Iconfont name={addIconName} size={addIconSize} color={addIconColor} />
          )}
        </Press>
        {picture ? (
          <Press
            onPress={remove}
            reach={8}
            aria-label={I18n.t('components.removePicture')}
            style={[styles.badge, imgDelete]}
          >
            <Iconfont name="guanbi" size={16} color="#FFFFFF" />
          </Press>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', marginVertical: 10 },
  tile: {
    width: 75,
    height: 75,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: '#DBDADA',
    borderRadius: 8,
    overflow: 'hidden',
  },
  picture: { width: '100%', height: '100%' },
  badge: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomLeftRadius: 5,
    borderTopRightRadius: 8,
    backgroundColor: 'rgba(0, 0, 0, 0.75)',
  },
});
