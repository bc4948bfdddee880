/*
 * Shows a full-page dialog above the app while `visible` is true. The outer component only decides
 * whether it exists and handles going back; `Page` draws the content and passes the user's choice
 * to the matching callback. No callback hides the dialog, so the owner must set `visible` to false
 * after each answer.
 */
import { useRef } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { Press } from '../kit/Press';
import { Floating } from '../overlay/Floating';
import { useDialog } from '../overlay/useDialog';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { useInsets } from '../screen/useInsets';
import { fill, noOutline, size, space, type } from '../theme';

type Props = {
  visible: boolean;
  ssidName?: string;
  onCancel?: () => void;
  /**
   * Gets a fixed word, as `onStart` does, so one handler can serve both and tell the answers
   * apart.
   */
  onChange?: (answer: 'change') => void;
  onStart?: (answer: 'start') => void;
};

/** Names the Wi-Fi that the phone is using, before something begins. Its owner hides it. */
export default function WifiAccessTip({ visible, ...page }: Props) {
  // Unmounts `Page` with its hooks, so each showing sets the dialog up from the start.
  if (!visible) return null;
  // Going back does the same as the close button. Returning true marks the event as handled, even
  // if there is no `onCancel`.
  const cancel = () => {
    page.onCancel?.();
    return true;
  };
  return (
    <Floating onBack={cancel}>
      <Page {...page} />
    </Floating>
  );
}

/**
 * Keeps the coloured head from taking too much of a wide screen.
 */
const MAX_HEAD_HEIGHT = 480;

/**
 * Fills the screen with the name of the Wi-Fi that the phone is using, a button to change to another one, and one to
 * start what the user has opened.
 */
function Page({ ssidName, onCancel, onChange, onStart }: Omit<Props, 'visible'>) {
  // The head is about as high as the window is wide: 390 gives 390, while 820 is held at 480. It
  // is used as a minimum, so larger text can still make the head grow.
  const height = Math.min(useWindowDimensions().width, MAX_HEAD_HEIGHT);
  // The insets keep the close button and the start button clear of the screen's edges, while the
  // background colours reach them.
  const { top, bottom } = useInsets();
  const page = useRef<View>(null);
  // Needs the ref to the outermost view, which also has the dialog role and a `tabIndex` of -1, so
  // that it can take focus from code but not by tabbing.
  useDialog(page);
  return (
    <View ref={page} role="dialog" aria-modal aria-label={I18n.t('wifi.accessing')} tabIndex={-1} style={styles.page}>
      <View style={[styles.head, { minHeight: height, paddingTop: top }]}>
        <Press aria-label={I18n.t('components.close')} onPress={() => onCancel?.()} style={styles.close}>
          <Iconfont name="guanbi" size={26} color={Colors.white} />
        </Press>
        <View style={styles.middle}>
          <Text role="heading" style={styles.title}>
            {I18n.t('wifi.accessing')}
          </Text>
          <Text style={styles.ssid}>Wi-Fi: {ssidName}</Text>
          <Picture source={getImage('useWifi')} style={styles.picture} />
          <Button size="middle" onPress={() => onChange?.('change')} style={styles.change}>
            {I18n.t('wifi.changeWifi')}
          </Button>
        </View>
      </View>
      <View style={[styles.foot, { paddingBottom: bottom + space.xl }]}>
        <Button type="primary" onPress={() => onStart?.('start')}>
          {I18n.t('common.ready')}
        </Button>
      </View>
    </View>
  );
}

/**
 * `foot` takes the height that the head leaves and holds the start button at its lower end.
 */
const styles = StyleSheet.create({
  page: { ...fill, ...noOutline, backgroundColor: Colors.bg3 },
  head: { backgroundColor: Colors.primary5 },
  close: { width: size.touch, height: size.touch, margin: space.s, alignItems: 'center', justifyContent: 'center' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: space.s, paddingBottom: space.xl },
  title: { ...type.figure, color: Colors.white, textAlign: 'center' },
  ssid: { ...type.row, color: Colors.white },
  picture: { width: 170, marginVertical: space.s },
  change: { width: 'auto', minWidth: 112 },
  foot: { flex: 1, justifyContent: 'flex-end', padding: space.xl },
});
