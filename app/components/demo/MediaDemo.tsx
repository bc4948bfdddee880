/*
 * Shows an album with a large view, a form field for pictures and two sheets for sharing. `Album`
 * and `Sharing` each keep one optional value that says what is open, and undefined means that
 * nothing is. Closing sets it back to undefined, so a thumbnail or button can open its view again.
 */
import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { toast } from '#/core/helpers/toast';
import { settings } from '#/core/settings';
import { Button } from '../kit/Button';
import { Press } from '../kit/Press';
import { ImageUploader } from '../media/ImageUploader';
import { ImgShowCommon } from '../media/ImgShowCommon';
import { Field } from '../screen/Field';
import { ShareModal } from '../share/ShareModal';
import { ShareModalEn } from '../share/ShareModalEn';
import { shareToWechatSession, type WechatShareMessage } from '../share/shareToWechat';
import { radius, space } from '../theme';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * Each name is the file name, the accessibility label and the React key of a photo. The position
 * counts as well, since the large view is opened by index.
 */
const photoNames = ['lobby', 'rack', 'roof', 'floor-plan'];
/**
 * 'rack' becomes '/pictures/rack.svg' below the configured endpoint. The setting is read at each
 * call, not once when the module loads.
 */
const photoAddress = (name: string) => `${settings.endpoints.nimbo}/pictures/${name}.svg`;

/**
 * Shows small photos of a building. The user presses one to see it large. Sharing it only shows its address in this
 * demo.
 */
function Album() {
  // Compare this with undefined and do not test it for truth: the first photo has index 0, which
  // counts as false.
  const [openIndex, setOpenIndex] = useState<number>();
  // The large view gets an empty list until a photo is pressed and then all four addresses. They
  // are made from `photoNames` in the same order as the thumbnails, so the index fits both.
  return (
    <View style={styles.album}>
      {photoNames.map((name, index) => (
        <Press key={name} aria-label={name} onPress={() => setOpenIndex(index)} style={styles.thumb}>
          <Image source={{ uri: photoAddress(name) }} style={styles.picture} />
        </Press>
      ))}
      <ImgShowCommon
        imgUrlArray={openIndex === undefined ? [] : photoNames.map(photoAddress)}
        extendParams={{ index: openIndex }}
        shareWxImgFile={(url) => toast.showCenterTips(url)}
        onShowImgClose={() => setOpenIndex(undefined)}
      />
    </View>
  );
}

/**
 * A function and not a constant, so `words` picks the texts when the message is needed and not
 * when the module loads.
 */
const message = (): WechatShareMessage => ({
  type: 'news',
  title: words('Harbour View Hotel: the plan', '海景酒店网络方案'),
  description: words('24 access points, 4 switches', '24 台 AP，4 台交换机'),
  webpageUrl: 'https://pages.example/plan?shareId=204',
});

/**
 * Two buttons. Each opens the sheet with which one edition, for China or for the rest of the world, shares something.
 */
function Sharing() {
  // One value for both sheets, so they can't be open together: each compares it with its own
  // edition.
  const [openEdition, setOpenEdition] = useState<'cn' | 'world'>();
  const close = () => setOpenEdition(undefined);
  // Closes the sheet before it waits, so the sheet does not stay up while the sharing is under
  // way. Both sheets use this handler.
  const send = async () => {
    close();
    const { msg } = await shareToWechatSession(message());
    // The result may carry a text for the user; without one, nothing is shown.
    if (msg) toast.showCenterTips(msg);
  };
  // Both sheets stay rendered and follow `isOpen`. In the first one, `shareToTimeline` merely
  // closes the sheet, while `shareToSession` goes through `send`.
  return (
    <View style={styles.buttons}>
      <Button style={styles.button} onPress={() => setOpenEdition('cn')}>
        {words('In WeChat', '微信分享')}
      </Button>
      <Button style={styles.button} onPress={() => setOpenEdition('world')}>
        {words('Elsewhere', '其他应用')}
      </Button>
      <ShareModal
        isOpen={openEdition === 'cn'}
        onClosed={close}
        shareDescription={message().title}
        shareToTimeline={close}
        shareToSession={send}
      />
      <ShareModalEn
        isOpen={openEdition === 'world'}
        onClosed={close}
        closeShareModal={close}
        shareData={message()}
        shareDescription={message().title}
        shareToSession={send}
        shareApps="wechat,whatsapp,twitter,instagram,email,others"
      />
    </View>
  );
}

/** Shows an album, a field for pictures, and the sheets that share something. */
export default function MediaDemo() {
  // The state lives in `Album` and `Sharing`, so opening a photo or a sheet does not render this
  // screen again.
  return (
    <DemoScreen title={words('Pictures and sharing', '图片与分享')}>
      <Sample title={words('Pictures of the site', '现场照片')}>
        <Album />
      </Sample>
      <Sample title={words('Take a picture into a form', '表单图片')}>
        <Field label={words('Business licence', '营业执照')} help={words('Up to 5 MB', '不超过 5 MB')}>
          <ImageUploader />
        </Field>
      </Sample>
      <Sample title={words('Share a plan', '分享方案')}>
        <Sharing />
      </Sample>
    </DemoScreen>
  );
}

/**
 * The thumbnails share the width equally through `flex`, and `aspectRatio` makes them square.
 * `overflow` cuts the picture, which fills its thumbnail, to the rounded corners.
 */
const styles = StyleSheet.create({
  album: { flexDirection: 'row', gap: space.s },
  thumb: { flex: 1, aspectRatio: 1, borderRadius: radius.tile, overflow: 'hidden' },
  picture: { width: '100%', height: '100%' },
  buttons: { flexDirection: 'row', gap: space.m },
  button: { flex: 1 },
});
