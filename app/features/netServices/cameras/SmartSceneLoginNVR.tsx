import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { LateNotice } from '#/components/screen/LateNotice';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { cameraKey } from './cameras';
import { RecorderForm, wrongFields, wrongName } from './RecorderForm';
import { addRecorder, changeRecorder, type RecorderFields } from './recorders';
import { signInToRecorder } from './signIn';
import { useAgreement } from './useAgreement';
import { isTyped } from './useRecorderForms';

const LONG_TIP_MS = 4000;

/**
 * The form in which the user adds a video recorder to a network, or changes the recorder `editItem`. After saving, the
 * cloud signs in to the recorder, and the user reads whether that worked. Before he adds a recorder, he has to agree to
 * such sign-ins once.
 */
export default function SmartSceneLoginNVR({ route }: ScreenProps<'SmartSceneLoginNVR'>) {
  const t = I18n.t;
  const { network, editItem, isEdit = !!editItem, loadData } = route.params;
  const savedRecorder = isEdit ? editItem : undefined;
  const [changes, setChanges] = useState<Partial<RecorderFields>>(savedRecorder ? {} : { nvrPwd: '' });
  const { nvrName = '', nvrIp = '', nvrUser = '' } = savedRecorder ?? {};
  const fields = { nvrName, nvrIp, nvrUser, ...changes };
  const [isChecked, setChecked] = useState(false);
  const nameError = wrongName(fields.nvrName);
  const wrong = { ...wrongFields(fields, !!savedRecorder), ...(nameError && { nvrName: nameError }) };

  const [isSaved, setSaved] = useState(false);
  /** Lets a second press find the recorder that the first one has added. */
  const progress = useRef({}).current;
  /** Saves the video recorder, has the cloud sign in to it, and then closes the page with the result. */
  const save = useWrite(
    async () => {
      if (!savedRecorder) await addRecorder(network, fields, progress);
      else if (Object.keys(changes).length) await changeRecorder(network, savedRecorder.id, changes);
      setSaved(true);
      if (!savedRecorder) loadData?.();
      return signInToRecorder(network, fields.nvrIp);
    },
    cameraKey(network),
    ({ isConnected, text }) => {
      if (isConnected) toast.success(t(savedRecorder ? 'ipc.editSuccess' : 'ipc.addSuccess'));
      else
        toast.showCenterTips(sentences(t(savedRecorder ? 'ipc.editSuccess1' : 'ipc.addSuccess1'), text), LONG_TIP_MS);
      back(route);
    },
  );
  useHeader({
    title: t(savedRecorder ? 'ipc.editNVR' : 'NetInfoDetail.NVRs'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isTyped({ changes }) && !isSaved && !save.isBusy),
  });
  const lookOnly = lookOnlyNote(network);
  const agreement = useAgreement(network);
  const onSave = () => {
    setChecked(true);
    if (Object.keys(wrong).length) return;
    if (savedRecorder) save.run();
    else agreement.run(() => save.run());
  };
  return (
    <Screen
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button type="primary" loading={save.isBusy || agreement.isBusy} onPress={onSave}>
            {t('common.save')}
          </Button>
        )
      }
    >
      {save.isBusy && isSaved ? <LateNotice tone="primary" text={t('ipc.savedSigningIn')} /> : null}
      <Card>
        <RecorderForm
          fields={fields}
          isSaved={!!savedRecorder}
          needsName
          isBusy={save.isBusy}
          wrong={isChecked ? wrong : {}}
          onChange={(change) => setChanges((current) => ({ ...current, ...change }))}
        />
      </Card>
    </Screen>
  );
}
