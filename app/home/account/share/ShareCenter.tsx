import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { invitationText, makeShareCode, Tiles, usePartners } from '#/features/netShare';
import { isShared } from '#/model/share/isShared';
import { READ_AND_WRITE } from '#/model/share/shareNetToOthers';
import { clipboard } from '#/platform/clipboard';
import { PersonRow } from './PersonRow';
import { FAMILY, INSTALLER } from './receivers';
import { SendSheet } from './SendSheet';

/**
 * Makes an invitation with which the family or an installer gets access to the home, and lists the users who have
 * access. If the home itself is only shared with the user, he can pass on its Wi-Fi, but not the home.
 */
export default function ShareCenter({ route }: ScreenProps<'ShareCenter'>) {
  const t = I18n.t;
  const { network, shareCallback } = route.params;
  useHeader({ title: t('netShare.shareTitle'), subtitle: network.networkName });
  const [receiver, setReceiver] = useState(FAMILY);
  const [message, setMessage] = useState<string>();
  const partnersQuery = usePartners(network);

  /** The texts of the invitations, by the kind of receiver. */
  const invitationTexts = useRef<Record<string, string>>({});
  const [fault, setFault] = useState<string>();
  /** Makes an invitation for the chosen receiver, unless there is one already, and hands its text to `passOn`. */
  const invitation = useWrite(
    async (passOn: (text: string) => void) => {
      invitationTexts.current[receiver] ??= invitationText(
        network,
        await makeShareCode(network, READ_AND_WRITE, receiver),
      );
      return { passOn, text: invitationTexts.current[receiver] };
    },
    [],
    ({ passOn, text }) => passOn(text),
    { setFault },
  );
  const send = (text: string) => {
    const mode = t(receiver === FAMILY ? 'netShare.ownerReadWrite' : 'netShare.engineersReadingWriting');
    trackEvent(eventRecords.evShareNetMode, { mode }, { network });
    setMessage(text);
  };
  const copy = (text: string) =>
    void clipboard.setString(text).then(
      () => toast.showCenterTips(t('netShare.shareToast'), 3000),
      () => toast.showCenterTips(t('netShare.notCopied')),
    );

  // On closing, tells the page that opened this one if a share has been ended.
  const isCanceled = useRef(false);
  const onSharingEnded = useRef(shareCallback);
  onSharingEnded.current = shareCallback;
  useEffect(
    () => () => {
      if (isCanceled.current) onSharingEnded.current?.();
    },
    [],
  );

  const receivers = [
    { value: FAMILY, title: t('netShare.shareText1'), note: t('netShare.shareText2') },
    { value: INSTALLER, title: t('netShare.shareText3'), note: t('netShare.shareText4') },
  ];
  const wifiRow = (
    <Rows>
      <Row
        icon="qrcode"
        title={t('shareHomeApp.wifi')}
        note={t('shareHomeApp.wifiFor')}
        onPress={() => navigate('WifiShare', { network })}
      />
    </Rows>
  );
  if (isShared(network)) {
    return (
      <Screen>
        <Notice tone="primary" text={t('projectV2.onlyShareSelfNet')} />
        {wifiRow}
      </Screen>
    );
  }
  return (
    <Screen
      isLocked={invitation.isBusy}
      refreshing={partnersQuery.isRefetching}
      onRefresh={() => void partnersQuery.refetch()}
      foot={[
        <Button key="copy" disabled={invitation.isBusy} onPress={() => invitation.run(copy)}>
          {t('netShare.copy')}
        </Button>,
        <Button key="share" type="primary" loading={invitation.isBusy} onPress={() => invitation.run(send)}>
          {t('netShare.share')}
        </Button>,
      ]}
    >
      <Tiles label={t('netShare.shareText')} choices={receivers} value={receiver} onChange={setReceiver} />
      {fault ? <LateNotice tone="danger" text={labelled(t('netShare.shareNetFail'), fault)} /> : null}
      {wifiRow}
      <Reading
        query={partnersQuery}
        failure={t('netShare.noPartnersRead')}
        loading={<Skeleton kind="rows" rows={2} />}
        isEmpty={({ managers }) => !managers.length}
      >
        {({ managers }) => (
          <Rows title={t('netShare.sharedWith')}>
            {managers.map((person) => (
              <PersonRow
                key={person.userId}
                {...{ network, person }}
                onCanceled={() => {
                  isCanceled.current = true;
                }}
              />
            ))}
          </Rows>
        )}
      </Reading>
      <SendSheet message={message} onClosed={() => setMessage(undefined)} />
    </Screen>
  );
}
