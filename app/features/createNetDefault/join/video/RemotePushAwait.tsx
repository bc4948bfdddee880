import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { FloatingButton } from '#/components/screen/FloatingButton';
import { Notice } from '#/components/screen/Notice';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { replace, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { remotepushVideo } from '#/services/cloud/videoRoom';
import { enterVideoRoom } from './liveView';

const POLL_INTERVAL_MS = 3000;

/** Minutes and seconds since the page was opened. */
const useWaiting = () => {
  const [startedAt] = useState(Date.now);
  const [now, setNow] = useState(startedAt);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  const seconds = Math.floor((now - startedAt) / 1000);
  return `${Math.floor(seconds / 60)}:${`${seconds % 60}`.padStart(2, '0')}`;
};

type Props = { videoId: string; deviceSn: string; entersAtOnce?: boolean };

/**
 * Shows how long the user has waited for the other user to accept the video call, and asks the cloud again and again
 * whether that has happened. The user can enter the call earlier; with `entersAtOnce`, it opens together with the page.
 */
function Waiting({ videoId, deviceSn, entersAtOnce }: Props) {
  const t = I18n.t;
  const waited = useWaiting();
  const { data, isError } = useRead(
    ['videoRoom', videoId],
    async () => (await remotepushVideo(videoId, store.getState().app.nimboAuth?.account)) ?? { success: false },
    POLL_INTERVAL_MS,
  );
  const status = data && 'status' in data ? data.status : undefined;
  const isAccepted = status === 'ACCEPT' || status === 'LIVING';
  const call = useWrite(() => enterVideoRoom(videoId, deviceSn), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    if (entersAtOnce) call.run();
  }, []);
  return (
    <Screen
      foot={
        isAccepted ? (
          <Button type="primary" loading={call.isBusy} onPress={() => call.run()}>
            {t('components.startVideo')}
          </Button>
        ) : undefined
      }
      float={
        isAccepted ? undefined : (
          <FloatingButton icon="video" label={t('remotePush.openRoom')} onPress={() => call.run()} />
        )
      }
    >
      {isError && !isAccepted ? <Notice text={t('remotePush.notRead')} /> : null}
      <RunProgress
        figure={waited}
        percent={isAccepted ? 100 : undefined}
        title={t(isAccepted ? 'remotePush.accepted' : 'remotePush.waiting')}
        note={t(isAccepted ? 'remotePush.acceptedText' : 'remotePush.waitingText')}
        needsPhone
      />
    </Screen>
  );
}

/**
 * Waits until another user accepts the invitation to a video call. If there is no invitation, leads to the page that
 * sends one.
 */
export default function RemotePushAwait({ route }: ScreenProps<'RemotePushAwait'>) {
  const t = I18n.t;
  useHeader({ title: t('remotePush.pageTitle') });
  if (route.params) return <Waiting {...route.params} />;
  return (
    <Screen>
      <Empty
        icon="video"
        title={t('remotePush.noCall')}
        text={t('remotePush.noCallText')}
        action={t('netShare.invite')}
        onAction={() => replace('RemotePushGuide')}
      />
    </Screen>
  );
}
