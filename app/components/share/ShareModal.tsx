import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import type { Drawing } from '../picture/drawing';
import { Picture } from '../picture/Picture';
import { space, type } from '../theme';
import { ShareTarget } from './ShareTarget';

type Props = {
  isOpen: boolean;
  /** Runs however the sheet was closed. */
  onClosed?: () => void;
  /** Runs only if the user presses the button that closes it. */
  closeShareModal?: () => void;
  /** Without it the moments are not offered. */
  shareToTimeline?: () => void;
  shareToSession?: () => void;
  /** Above the targets. */
  shareDescription?: string;
  isShowImg?: boolean;
  /** A picture of `getImage`, or an address. */
  imgPath?: Drawing | string;
  coverScreen?: boolean;
};

/**
 * A sheet on which the user shares something with a WeChat contact or with all his contacts there. `shareToSession` and
 * `shareToTimeline` have to close it.
 */
export const ShareModal = ({
  isOpen,
  onClosed,
  closeShareModal,
  shareToTimeline,
  shareToSession,
  shareDescription,
  isShowImg,
  imgPath,
  coverScreen = false,
}: Props) => (
  <ModalSheet isOpen={isOpen} position="bottom" coverScreen={coverScreen} onClosed={onClosed} label={title()}>
    {(close) => (
      <>
        <SheetHead
          title={title()}
          onClose={() => {
            closeShareModal?.();
            close();
          }}
        />
        <ScrollView bounces={false} contentContainerStyle={styles.content}>
          {isShowImg && typeof imgPath === 'string' ? (
            <Image source={{ uri: imgPath }} resizeMode="contain" style={styles.picture} />
          ) : null}
          {isShowImg && typeof imgPath === 'object' ? <Picture source={imgPath} style={styles.picture} /> : null}
          {shareDescription ? <Text style={styles.words}>{shareDescription}</Text> : null}
          <View style={styles.targets}>
            {shareToTimeline ? (
              <ShareTarget icon="pengyouquan" label={I18n.t('components.moments')} onPress={shareToTimeline} />
            ) : null}
            <ShareTarget icon="wechat" label={I18n.t('components.wechat')} onPress={shareToSession} />
          </View>
        </ScrollView>
      </>
    )}
  </ModalSheet>
);

const title = () => I18n.t('components.shareTo');

const styles = StyleSheet.create({
  content: { gap: space.l, paddingHorizontal: space.l, paddingBottom: space.xl },
  picture: { width: '100%', height: 430 },
  words: { ...type.text, textAlign: 'center' },
  targets: { flexDirection: 'row', justifyContent: 'center', gap: 45, paddingTop: space.xs },
});
