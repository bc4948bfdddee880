import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { alertMsg } from '#/core/helpers/alertMsg';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { share, shareTo } from '#/platform/sharing';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import { space, type } from '../theme';
import { ShareTarget } from './ShareTarget';
import type { WechatShareMessage } from './shareToWechat';
import { toShareContent } from './toShareContent';

/** `name`: as it is, or the key of a text. */
type Application = { id?: string; name: string; icon: string; color: string };

const applications: Record<string, Application> = {
  wechat: { name: 'components.wechat', icon: 'wechat', color: Colors.success5 },
  twitter: { id: 'com.twitter.android', name: 'Twitter', icon: 'twitter', color: '#1D9BF0' },
  messenger: { id: 'com.facebook.orca', name: 'Messenger', icon: 'facebook-messenger', color: '#0084FF' },
  facebook: { id: 'com.facebook.katana', name: 'Facebook', icon: 'facebook', color: '#1877F2' },
  whatsapp: { id: 'com.whatsapp', name: 'WhatsApp', icon: 'whatsapp', color: '#25A35A' },
  email: { id: 'com.google.android.gm', name: 'components.email', icon: 'email', color: Colors.danger5 },
  googleplus: { id: 'com.google.android.apps.plus', name: 'Google+', icon: 'google-plus', color: '#DB4437' },
  instagram: { id: 'com.instagram.android', name: 'Instagram', icon: 'instagram', color: '#C13584' },
};

type Message = WechatShareMessage | null | undefined;

type Props = {
  isOpen: boolean;
  /** Runs however the sheet was closed. */
  onClosed?: () => void;
  closeShareModal?: () => void;
  /** The message, or a function that makes it once the user has chosen an application. */
  shareData?: Message | (() => Promise<Message>);
  shareDescription?: string;
  shareToSession?: () => void;
  /** The applications by name, with commas between them, in the order to show; "others" is the phone's own sheet. */
  shareApps?: string;
};

/** What stands for an application on the sheet; "others" is the phone's own sheet. */
const faceOf = (name: string) => {
  if (name === 'others') return { icon: 'dots-horizontal', color: Colors.text2, label: I18n.t('components.more') };
  const application = applications[name];
  if (!application) return undefined;
  const { icon, color } = application;
  return { icon, color, label: application.name.includes('.') ? I18n.t(application.name) : application.name };
};

/** A sheet on which users outside of China choose the application with which they share `shareData`. */
export function ShareModalEn(props: Props) {
  const { isOpen, onClosed, closeShareModal, shareData, shareDescription, shareToSession } = props;
  const names = (props.shareApps ?? 'wechat,whatsapp,email,others').split(',').map((name) => name.trim());

  const send = async (application?: string) => {
    closeShareModal?.();
    try {
      const message = typeof shareData === 'function' ? await shareData() : shareData;
      if (!message) return toast.showCenterTips(I18n.t('home.nothingShare'));
      const content = toShareContent(message);
      await (application ? shareTo(application, content) : share(content));
    } catch (error) {
      console.warn('sharing failed', error);
      alertMsg(I18n.t('components.couldNotShare'));
    }
  };

  return (
    <ModalSheet isOpen={isOpen} position="bottom" onClosed={onClosed} label={I18n.t('components.shareTo')}>
      {(close) => (
        <>
          <SheetHead
            title={I18n.t('components.shareTo')}
            onClose={() => {
              closeShareModal?.();
              close();
            }}
          />
          {shareDescription ? <Text style={styles.words}>{shareDescription}</Text> : null}
          <View style={styles.targets}>
            {names.map((name) => {
              const face = faceOf(name);
              if (!face) return null;
              // WeChat has a way of its own.
              const press = name === 'wechat' ? shareToSession : () => void send(applications[name]?.id);
              return (
                <View key={name} style={styles.share}>
                  <ShareTarget {...face} onPress={press} />
                </View>
              );
            })}
          </View>
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  words: { ...type.text, paddingHorizontal: space.l },
  targets: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: space.l,
    paddingVertical: space.l,
    paddingHorizontal: space.s,
  },
  share: { width: '25%', alignItems: 'center' },
});
