import { useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { ShareModal } from '#/components/share/ShareModal';
import { ShareModalEn } from '#/components/share/ShareModalEn';
import { shareToWechatSession, type WechatShareMessage } from '#/components/share/shareToWechat';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { READ_AND_WRITE } from '#/model/share/shareNetToOthers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { clipboard } from '#/platform/clipboard';
import { BrandBand } from './BrandBand';
import { modes, receivers } from './choices';
import { Tiles } from './Tiles';
import { useInvitation } from './useInvitation';

type Props = { network: NetworkRecord; title: string; isIntl?: boolean };

/** Makes an invitation to look after the network, and passes it on. */
export function Invite({ network, title, isIntl = false }: Props) {
  const t = I18n.t;
  useHeader({ title, hidden: true });
  const [receiver, setReceiver] = useState(receivers()[0]?.value ?? '');
  const [mode, setMode] = useState(READ_AND_WRITE);
  const [isOpen, setOpen] = useState(false);
  const { message, error, retry } = useInvitation(network, mode, receiver);
  const shareData: WechatShareMessage = { type: 'text', description: message };

  const copy = () =>
    clipboard.setString(message ?? '').then(
      () => true,
      () => false,
    );
  const copyAndTell = async () => toast.showCenterTips(t((await copy()) ? 'netShare.copied' : 'netShare.notCopied'));
  const open = () => {
    if (!isIntl) void copy();
    setOpen(true);
  };
  const close = () => setOpen(false);
  const send = async () => {
    close();
    const { code, msg } = await shareToWechatSession(shareData);
    toast.showCenterTips(code ? msg : t('share.shareToWechatSuccess'));
  };
  const sheet = { isOpen, onClosed: close, closeShareModal: close, shareToSession: () => void send() };
  const invitation = t('netShare.shareInvitationGenerated');

  const shareButton = (
    <Button key="share" type="primary" disabled={!message} onPress={open}>
      {t(message ? 'netShare.managedImmediately' : 'netShare.rebuildManagedInformation')}
    </Button>
  );
  const copyButton = (
    <Button key="copy" onPress={() => void copyAndTell()}>
      {t('netShare.copy')}
    </Button>
  );
  return (
    <>
      <BrandBand title={title} network={network} centred={isIntl} />
      <Screen
        style={styles.page}
        foot={error ? undefined : isIntl && message ? [copyButton, shareButton] : shareButton}
      >
        {network.isBridgeProject ? null : (
          <>
            <Tiles label={t('netShare.acceptor')} choices={receivers()} value={receiver} onChange={setReceiver} />
            <Tiles label={t('netShare.sharingModel')} choices={modes()} value={mode} onChange={setMode} />
          </>
        )}
        {error ? <Failure title={t('netShare.noInvitation')} message={error} onRetry={retry} /> : null}
        {message || error ? null : <ActivityIndicator size="large" color={Colors.primary5} style={styles.wait} />}
      </Screen>
      {isIntl ? (
        <ShareModalEn
          {...sheet}
          shareData={shareData}
          shareDescription={invitation}
          shareApps="wechat,whatsapp,twitter,instagram,email"
        />
      ) : (
        <ShareModal
          {...sheet}
          shareDescription={`${invitation}\n${t('netShare.invitationHostingPasswordGenerated')}`}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ page: { gap: space.xl }, wait: { padding: space.l } });
