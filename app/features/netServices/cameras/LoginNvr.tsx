import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { LateNotice } from '#/components/screen/LateNotice';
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
import { deleteRecorder, type RecorderFields } from './recorders';
import { type SignIn, signInToRecorder } from './signIn';
import { useAgreement } from './useAgreement';
import { type FilledForm, isTyped, useRecorderForms } from './useRecorderForms';

/**
 * Lists a network's video recorders as forms, which the user changes, adds and deletes. "Save and get the cameras"
 * saves them and has the cloud sign in to each recorder, to read its cameras.
 */
export default function LoginNvr({ route }: ScreenProps<'LoginNvr'>) {
  const t = I18n.t;
  const { network } = route.params;
  const { query, forms, save, forget, change, add } = useRecorderForms(network);
  // On the network's page, the recorders are marked as in use from the first one on, and no longer after the last.
  useProgramInUse(network, query.data && query.data.recorders.length > 0);
  const agreement = useAgreement(network);
  const [isChecked, setChecked] = useState(false);
  /** The result of each sign-in, by the recorder's address; undefined until it ends. */
  const [outcomes, setOutcomes] = useState<Record<string, SignIn | undefined>>({});

  /**
   * Saves the recorders, has the cloud sign in to one after the other, and shows each result. If all are connected,
   * the page closes.
   */
  const saveAndSignIn = useWrite(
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
  const checkAndSave = () => {
    setChecked(true);
    const index = forms.findIndex(({ fields, saved }) => Object.keys(wrongFields(fields, !!saved)).length);
    if (index < 0) saveAndSignIn.run();
    else toast.showCenterTips(t('ipc.checkRecorder', { NVRNumEn: index + 1 }));
  };

  const remove = useWrite(async ({ key, saved }: FilledForm) => {
    if (saved) await deleteRecorder(network, saved);
    forget([key]);
  }, cameraKey(network));
  const askToRemove = (form: FilledForm, NVRNumEn: number) =>
    askToConfirm(t('NetInfoDetail.beSureToDeleteNVRConfig', { NVRNumEn }), () => remove.run(form));

  const isBusy = saveAndSignIn.isBusy || remove.isBusy;
  useHeader({
    title: t('ipc.recorders'),
    subtitle: network.networkName,
    onBack: useWayBack(route, !isBusy && forms.some(isTyped)),
  });
  const addForm = () =>
    agreement.run(() => {
      setChecked(false);
      add();
    });
  const lookOnly = lookOnlyNote(network);
  const isRead = query.isFetchedAfterMount && !!query.data;
  // Without recorders the user is here to add one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => {
    if (isRead && !forms.length && !lookOnly) addForm();
  }, [isRead]);
  return (
    <Screen
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ??
        (forms.length ? (
          <Button type="primary" loading={isBusy} onPress={checkAndSave}>
            {t(saveAndSignIn.isBusy ? 'NetInfoDetail.getCameras' : 'NetInfoDetail.obtain')}
          </Button>
        ) : undefined)
      }
    >
      <Reading
        query={query}
        failure={t('NetInfoDetail.failedGetNVRConfig')}
        isEmpty={() => !forms.length}
        empty={
          agreement.isBusy ? (
            <Skeleton />
          ) : (
            <Empty
              icon="nvr_new"
              title={t('ipc.noRecorders')}
              text={t('ipc.loginNvrNote')}
              action={lookOnly ? undefined : t('NetInfoDetail.NVRs')}
              onAction={addForm}
            />
          )
        }
      >
        {() => (
          <>
            {forms.map((form, index) => (
              <FormCard
                key={form.key}
                form={form}
                number={index + 1}
                isBusy={isBusy}
                isChecked={isChecked}
                onChange={(changes) => change(form.key, changes)}
                onDelete={lookOnly ? undefined : () => askToRemove(form, index + 1)}
              />
            ))}
            {forms.map(({ key, saved }, index) =>
              saved && saved.nvrIp in outcomes ? (
                <SignInNotice key={key} number={index + 1} outcome={outcomes[saved.nvrIp]} />
              ) : null,
            )}
            {lookOnly ? null : (
              <Button disabled={isBusy} onPress={addForm}>
                {t('NetInfoDetail.NVRs')}
              </Button>
            )}
          </>
        )}
      </Reading>
    </Screen>
  );
}

type FormCardProps = {
  form: FilledForm;
  /** Of the form on the page, from 1. */
  number: number;
  isBusy: boolean;
  /** The user has tried to save: the errors of the fields are shown. */
  isChecked: boolean;
  onChange: (changes: Partial<RecorderFields>) => void;
  /** Undefined if the user may only look. */
  onDelete?: () => void;
};

/** A card with the form of one recorder, and a button to delete it. */
const FormCard = ({ form, number, isBusy, isChecked, onChange, onDelete }: FormCardProps) => {
  const { saved, fields } = form;
  return (
    <Card
      title={I18n.t('NetInfoDetail.NVRNum', { NVRNumEn: number })}
      more={
        onDelete && (
          <Press reach={10} disabled={isBusy} aria-label={labelled(I18n.t('common.delete'), number)} onPress={onDelete}>
            <Iconfont name="delete" color={Colors.text2} />
          </Press>
        )
      }
    >
      <RecorderForm
        fields={fields}
        isSaved={!!saved}
        isBusy={isBusy}
        wrong={isChecked ? wrongFields(fields, !!saved) : {}}
        onChange={onChange}
      />
    </Card>
  );
};

/** Says whether the cloud could sign in to a recorder; without `outcome`, that it is still trying. */
const SignInNotice = ({ number, outcome }: { number: number; outcome?: SignIn }) => (
  <LateNotice
    tone={outcome ? (outcome.isConnected ? 'success' : 'warning') : 'primary'}
    text={labelled(I18n.t('NetInfoDetail.NVRNum', { NVRNumEn: number }), outcome?.text ?? I18n.t('ipc.signingIn'))}
  />
);
