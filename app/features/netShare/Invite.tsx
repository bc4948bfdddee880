/*
 * Collects a receiver and a right, has `useInvitation` make a message from them, and passes that
 * message on. Both buttons start the same `run` and differ in what happens to the text: it goes
 * into the share sheet or onto the clipboard. The text in `message` also decides whether the sheet
 * is open. `isIntl` selects the sheet, the centred title and whether there is a separate copy
 * button.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { ShareModal } from '#/components/share/ShareModal';
import { ShareModalEn } from '#/components/share/ShareModalEn';
import { shareToWechatSession, type WechatShareMessage } from '#/components/share/shareToWechat';
import { space, type } from '#/components/theme';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { READ_AND_WRITE } from '#/model/share/shareNetToOthers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { clipboard } from '#/platform/clipboard';
import { BrandBand } from './BrandBand';
import { modes, receivers } from './choices';
import { Tiles } from './Tiles';
import { useInvitation } from './useInvitation';

type Props = { network: NetworkRecord; title: string; isIntl?: boolean };

/**
 * Asks whom the user invites to the network and what that user may do there, then creates the invitation and lets the
 * user send it with another application.
 */
export function Invite({ network, title, isIntl = false }: Props) {
  const t = I18n.t;
  useHeader({ title, hidden: true });
  // A bridge project shows no tiles, so this initial receiver and the initial `mode` are what its
  // invitation is made with. Changing either default changes those invitations too. An empty list
  // of receivers gives an empty string.
  const [receiver, setReceiver] = useState(receivers()[0]?.value ?? '');
  const [mode, setMode] = useState(READ_AND_WRITE);
  /** The message in the open sheet. */
  const [message, setMessage] = useState<string>();
  const { run, isBusy, fault } = useInvitation(network);
  // `passOn` is given the finished message, so each button can decide what becomes of it.
  const invite = (passOn: (message: string) => void) => run({ mode, receiver }, passOn);
  const shareData: WechatShareMessage = { type: 'text', description: message };

  // Turns the outcome into a boolean. A rejected copy becomes `false`, so callers need no error
  // handling of their own.
  const copy = (text: string) =>
    clipboard.setString(text).then(
      () => true,
      () => false,
    );
  const copyAndTell = async (text: string) =>
    toast.showCenterTips(t((await copy(text)) ? 'netShare.copied' : 'netShare.notCopied'));
  // The copy isn't awaited and its result is ignored: the sheet opens even if the clipboard
  // refuses the text.
  const open = (text: string) => {
    // The sheet of the other editions says that the message is on the clipboard.
    if (!isIntl) void copy(text);
    setMessage(text);
  };
  const close = () => setMessage(undefined);
  // Closing first clears `message` for the next render, but this function still holds the
  // `shareData` of the render it was made in, so the text isn't lost. A `msg` in the result is
  // shown as a toast.
  const send = async () => {
    close();
    const { msg } = await shareToWechatSession(shareData);
    if (msg) toast.showCenterTips(msg);
  };
  // Both sheets get the same handlers. Closing can be reported through `onClosed` as well as
  // `closeShareModal`; clearing the message twice does no harm.
  const sheet = { isOpen: !!message, onClosed: close, closeShareModal: close, shareToSession: () => void send() };
  const invitation = t('netShare.shareInvitationGenerated');

  const shareButton = (
    <Button
      key="share"
      type="primary"
      loading={isBusy}
      onPress={() => invite(open)}
      textStyle={isBusy && styles.progress}
    >
      {t(isBusy ? 'netShare.rebuildManagedInformation' : 'netShare.managedImmediately')}
    </Button>
  );
  // Disabled instead of loading during a request, so the progress shows on the share button alone,
  // whichever button was pressed.
  const copyButton = (
    <Button key="copy" disabled={isBusy} onPress={() => invite((text) => void copyAndTell(text))}>
      {t('netShare.copy')}
    </Button>
  );
  return (
    <>
      <BrandBand title={title} network={network} centred={isIntl} />
      <Screen isLocked={isBusy} style={styles.page} foot={isIntl ? [copyButton, shareButton] : shareButton}>
        {/* A bridge project is always shared with a colleague, who may manage it: the first choices. */}
        {network.isBridgeProject ? null : (
          <>
            <Tiles label={t('netShare.acceptor')} choices={receivers()} value={receiver} onChange={setReceiver} />
            <Tiles label={t('netShare.sharingModel')} choices={modes()} value={mode} onChange={setMode} />
          </>
        )}
        {fault ? <Notice tone="danger" text={labelled(t('netShare.noInvitation'), fault)} /> : null}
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

/**
 * Both values come from the same text style, so the smaller progress text keeps the line height
 * that belongs to its size.
 */
const { fontSize, lineHeight } = type.note;

const styles = StyleSheet.create({
  page: { gap: space.xl },
  // Two lines fit into the button, which would move the others if it grew.
  progress: { fontSize, lineHeight },
});
