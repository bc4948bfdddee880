import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useProgramInUse } from '../useProgramInUse';
import { cameraKey } from './cameras';
import { RecorderForm, wrongFields } from './RecorderForm';
import { deleteRecorder } from './recorders';
import { type SignIn, signInToRecorder } from './signIn';
import { useAgreement } from './useAgreement';
import { isTyped, type RecorderEntry, useRecorderForms } from './useRecorderForms';

/** Adds and changes a network's recorders. The cloud then signs in to each, and reads its cameras. */
export default function LoginNvr({ route }: ScreenProps<'LoginNvr'>) {
  const t = I18n.t;
  const { network } = route.params;
  const { query, drafts, save, forget, change, add } = useRecorderForms(network);
  useProgramInUse(network, query.data && query.data.recorders.length > 0);
  const agreement = useAgreement(network);
  const [isChecked, setChecked] = useState(false);
  /** The result of each sign-in, by the recorder's address; undefined until it ends. */
  const [outcomes, setOutcomes] = useState<Record<string, SignIn | undefined>>({});

  const obtain = useWrite(
    async () => {
      trackEvent(eventRecords.evGetIpcByNvr, undefined, { network });
      setOutcomes({});
      let areConnected = true;
      for (const { nvrIp } of await save()) {
        setOutcomes((current) => ({ ...current, [nvrIp]: undefined }));
        const outcome = await signInToRecorder(network, nvrIp);
        setOutcomes((current) => ({ ...current, [nvrIp]: outcome }));
        areConnected &&= outcome.isConnected;
      }
      return { areConnected };
    },
    cameraKey(network),
    ({ areConnected }) => {
      if (!areConnected) return;
      toast.success(t('ipc.connected'));
      back(route);
    },
  );
  const start = () => {
    setChecked(true);
    const index = drafts.findIndex(({ fields, saved }) => Object.keys(wrongFields(fields, !!saved)).length);
    if (index < 0) obtain.run();
    else toast.showCenterTips(t('ipc.checkRecorder', { NVRNumEn: index + 1 }));
  };

  const remove = useWrite(async ({ key, saved }: RecorderEntry) => {
    if (saved) await deleteRecorder(network, saved);
    forget([key]);
  }, cameraKey(network));
  const askToRemove = (draft: RecorderEntry, NVRNumEn: number) =>
    askToConfirm(t('NetInfoDetail.beSureToDeleteNVRConfig', { NVRNumEn }), () => remove.run(draft));

  const isBusy = obtain.isBusy || remove.isBusy;
  useHeader({
    title: t('ipc.recorders'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !isBusy && drafts.some(isTyped)),
  });
  const addOne = () =>
    agreement.run(() => {
      setChecked(false);
      add();
    });
  const isRead = query.isFetchedAfterMount && !!query.data;
  // Without recorders the user is here to add one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    if (isRead && !drafts.length) addOne();
  }, [isRead]);
  return (
    <Screen
      foot={
        drafts.length
          ? (lookOnlyNote(network) ?? (
              <Button type="primary" loading={isBusy} onPress={start}>
                {t(obtain.isBusy ? 'NetInfoDetail.getCameras' : 'NetInfoDetail.obtain')}
              </Button>
            ))
          : undefined
      }
    >
      <Reading
        query={query}
        failure={t('NetInfoDetail.failedGetNVRConfig')}
        isEmpty={() => !drafts.length}
        empty={
          agreement.isBusy ? (
            <Skeleton />
          ) : (
            <Empty
              icon="nvr_new"
              title={t('ipc.noRecorders')}
              text={t('ipc.loginNvrNote')}
              action={t('NetInfoDetail.NVRs')}
              onAction={addOne}
            />
          )
        }
      >
        {() => (
          <>
            {drafts.map((draft, index) => {
              const { key, saved, fields } = draft;
              const isAsked = saved && saved.nvrIp in outcomes;
              return (
                <Card
                  key={key}
                  title={t('NetInfoDetail.NVRNum', { NVRNumEn: index + 1 })}
                  more={
                    <Press
                      reach={10}
                      disabled={isBusy}
                      aria-label={labelled(t('common.delete'), index + 1)}
                      onPress={() => askToRemove(draft, index + 1)}
                    >
                      <Iconfont name="delete" color={Colors.text2} />
                    </Press>
                  }
                >
                  {isAsked ? <Outcome outcome={outcomes[saved.nvrIp]} /> : null}
                  <RecorderForm
                    fields={fields}
                    isSaved={!!saved}
                    isBusy={isBusy}
                    wrong={isChecked ? wrongFields(fields, !!saved) : {}}
                    onChange={(changes) => change(key, changes)}
                  />
                </Card>
              );
            })}
            <Button disabled={isBusy} onPress={addOne}>
              {t('NetInfoDetail.NVRs')}
            </Button>
          </>
        )}
      </Reading>
    </Screen>
  );
}

const Outcome = ({ outcome }: { outcome?: SignIn }) => (
  <Notice
    tone={outcome ? (outcome.isConnected ? 'success' : 'warning') : 'primary'}
    text={outcome?.text ?? I18n.t('ipc.signingIn')}
  />
);
