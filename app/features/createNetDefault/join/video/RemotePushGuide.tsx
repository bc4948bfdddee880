/*
 * Leads from a serial number to a video call, or answers an invitation. `invite` checks the input
 * and makes a room, whose message is then shared in a chat or copied. Either way `step` moves on
 * to the sheet that starts the call, and closing that sheet opens the waiting page. An invitation
 * that is pending or pasted replaces the form until it is declined; it is kept in the store, which
 * `liveView` reads, and in this page's state.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { RemotePushReceive } from '#/components/overlay/RemotePushReceive';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { ShareModal } from '#/components/share/ShareModal';
import { shareToWechatSession } from '#/components/share/shareToWechat';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { makeTVPassword, parseTVPassword } from '#/core/helpers/tvPassword';
import { navigate } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { askToSignIn } from '#/features/userCenter';
import { clipboard } from '#/platform/clipboard';
import { createVideoRoom } from '#/services/cloud/videoRoom';
import { followInvitation, pendingInvitation } from './liveView';

type Room = { videoId: string; deviceSn: string };

const isSerial = /^[A-Za-z0-9]{6,32}$/;

/**
 * Invites a helper to a video call, in which he sees what this phone's camera shows of a device. Asks for the device's
 * serial number, and sends the invitation in a chat or copies it. If this user has got an invitation himself, the page
 * asks him to accept or decline that.
 */
export default function RemotePushGuide() {
  const t = I18n.t;
  useHeader({ title: t('remotePush.pageTitle') });
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account);
  // The store is read only at the first render. Later changes reach the page through
  // `storeInvitation`.
  const [invitation, setInvitation] = useState(pendingInvitation);
  const [deviceSn, setDeviceSn] = useState('');
  const [isWrong, setWrong] = useState(false);
  const [room, setRoom] = useState<Room & { message: string }>();
  /** The open sheet: to send the invitation, or then to start the call. */
  const [step, setStep] = useState<'share' | 'receive'>();
  /** The user enters the room at once, without waiting for the other user. */
  const entersAtOnce = useRef(false);

  const createRoom = useWrite(
    async () => {
      const reply = await createVideoRoom();
      // Throwing here keeps `room` and `step` as they were, so no sheet opens without a room. An
      // empty `msg` also falls back to the page's own text.
      if (!reply?.success || !reply.id) throw new Error(reply?.msg || t('remotePush.noRoom'));
      // The room keeps the serial number for which it was made, even if the field is edited
      // afterwards.
      const newRoom = { videoId: `${reply.id}`, deviceSn };
      trackEvent(eventRecords.liveStreamRecordBeginReayProvider, newRoom.videoId);
      // `invite` is the only caller and stops without an account, so this never writes
      // "undefined". The helper's phone sends this account back when it accepts.
      return { ...newRoom, message: makeTVPassword({ ...newRoom, accountId: `${account}` }, t('remotePush.message')) };
    },
    [],
    (newRoom) => {
      setRoom(newRoom);
      setStep('share');
    },
  );
  const invite = () => {
    if (!account) return askToSignIn('login.needLoginTip');
    setWrong(!isSerial.test(deviceSn));
    // Tests the text again because `isWrong` changes only with the next render. "ABC12" has five
    // characters, one too few, so it is marked as wrong and no room is made.
    if (isSerial.test(deviceSn)) createRoom.run();
  };
  const shareInChat = async () => {
    const { code, msg } = await shareToWechatSession({ type: 'text', description: room?.message });
    if (msg) toast.showCenterTips(msg);
    // A `code` of zero, or none, counts as sent. With any other code the step doesn't change, so
    // the user can try again or copy the invitation.
    if (!code) setStep('receive');
  };
  const copyInvitation = async () => {
    try {
      await clipboard.setString(room?.message ?? '');
    } catch {
      // Leaves `step` alone: the sheet to start the call must not follow an invitation that was
      // never copied.
      return toast.showCenterTips(t('netShare.notCopied'));
    }
    setStep('receive');
  };

  /** The room was made for the device whose serial number is in the field, so its invitation can be copied. */
  const isRoomForDevice = room?.deviceSn === deviceSn;

  // The permissions come first in `followInvitation`. If one is refused, it throws before the
  // cloud is told, and the invitation can still be accepted later.
  const acceptance = useWrite(() => followInvitation(invitation), []);
  const storeInvitation = (nextInvitation: ReturnType<typeof pendingInvitation>) => {
    // Both copies have to change together: the page draws from its state, while a call opened
    // without a room takes the invitation from the store. Declining passes `{}`, which has no
    // `videoId`, so the form comes back.
    store.dispatch(appActions.setVideoInstallObj(nextInvitation));
    setInvitation(nextInvitation);
  };
  const pasteInvitation = async () => {
    // A clipboard that can't be read is treated as an empty text. The button ignores the returned
    // promise, so a rejection would go unhandled.
    const pastedInvitation = parseTVPassword(await clipboard.getString().catch(() => ''));
    if (pastedInvitation) storeInvitation(pastedInvitation);
    else toast.showCenterTips(t('remotePush.noInvitation'));
  };

  // This return must stay below all the hooks, because React needs them in the same order at each
  // render, whether there is an invitation or not.
  if (invitation.videoId) {
    return (
      <Screen
        foot={[
          <Button key="not" disabled={acceptance.isBusy} onPress={() => storeInvitation({})}>
            {t('remotePush.decline')}
          </Button>,
          <Button
            key="join"
            type="primary"
            loading={acceptance.isBusy}
            onPress={() => (account ? acceptance.run() : askToSignIn('login.needLoginTip'))}
          >
            {t('remotePush.join')}
          </Button>,
        ]}
      >
        <Card style={styles.card}>
          <Picture source={{ kind: 'one', icon: 'video' }} style={styles.picture} />
          <Text role="heading" style={[type.title, styles.centred]}>
            {t('remotePush.invited')}
          </Text>
          <Text style={[type.text, styles.centred]}>{t('remotePush.invitedText', { sn: invitation.deviceSn })}</Text>
        </Card>
      </Screen>
    );
  }
  return (
    <Screen
      isLocked={createRoom.isBusy}
      foot={
        <Button type="primary" loading={createRoom.isBusy} onPress={invite}>
          {t('netShare.invite')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Picture
          source={{ kind: 'chain', nodes: [{ icon: 'cellphone' }, { icon: 'video' }], links: 'radio' }}
          style={styles.picture}
        />
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('remotePush.guide')}
        </Text>
        <Text style={[type.text, styles.centred]}>{t('remotePush.guideText')}</Text>
      </Card>
      <Card>
        <Field
          label={t('remotePush.device')}
          help={t('remotePush.deviceHelp')}
          error={isWrong ? t('remotePush.deviceWrong') : undefined}
        >
          <Input
            value={deviceSn}
            onChangeText={(text) => {
              // Another serial number also hides the button that copies the invitation. After a
              // room for "SN1234", typing "SN12345" removes it, and going back to "SN1234" shows
              // it again.
              setDeviceSn(text.trim());
              setWrong(false);
            }}
            autoCapitalize="characters"
            onSubmitEditing={invite}
          />
        </Field>
      </Card>
      <Button type="text" onPress={() => void pasteInvitation()}>
        {t('remotePush.haveInvitation')}
      </Button>
      {isRoomForDevice ? (
        <Button type="text" onPress={() => void copyInvitation()}>
          {t('remotePush.copy')}
        </Button>
      ) : null}
      <ShareModal
        isOpen={step === 'share'}
        // It also closes because the next sheet opens, which then stays.
        onClosed={() => setStep((current) => (current === 'share' ? undefined : current))}
        shareDescription={t('remotePush.shareText')}
        shareToSession={() => void shareInChat()}
      />
      <RemotePushReceive
        // Any text makes the sheet say that the invitation has been sent.
        isAwait="awaitNext"
        shareBegin={step === 'receive'}
        callbackVideo={() => {
          // Has to be set before the sheet closes, because `onClosed` reads it. A ref gives the
          // new value at once, without waiting for a render.
          entersAtOnce.current = true;
          setStep(undefined);
        }}
        // Whether the user starts the call or only closes the sheet, the page follows that waits for the other user.
        onClosed={() => {
          setStep(undefined);
          const { videoId = '' } = room ?? {};
          navigate('RemotePushAwait', { videoId, deviceSn: room?.deviceSn ?? '', entersAtOnce: entersAtOnce.current });
          // Reset only after its value has been passed on. Otherwise, if the user came back and
          // merely closed the sheet, the next call would open at once.
          entersAtOnce.current = false;
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 200 },
  centred: { textAlign: 'center' },
});
