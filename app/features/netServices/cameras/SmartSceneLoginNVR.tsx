import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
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

const SECOND_MS = 1000;

/** Adds a recorder to a network, or changes one. */
export default function SmartSceneLoginNVR({ route }: ScreenProps<'SmartSceneLoginNVR'>) {
  const t = I18n.t;
  const { network, editItem, isEdit = !!editItem, loadData } = route.params;
  const knownRecorder = isEdit ? editItem : undefined;
  const [changes, setChanges] = useState<Partial<RecorderFields>>(knownRecorder ? {} : { nvrPwd: '' });
  const { nvrName = '', nvrIp = '', nvrUser = '' } = knownRecorder ?? {};
  const fields = { nvrName, nvrIp, nvrUser, ...changes };
  const [isChecked, setChecked] = useState(false);
  const nameError = wrongName(fields.nvrName);
  const wrong = { ...wrongFields(fields, !!knownRecorder), ...(nameError && { nvrName: nameError }) };

  const [isSaved, setSaved] = useState(false);
  const draft = useRef({}).current;
  const save = useWrite(
    async () => {
      if (!knownRecorder) await addRecorder(network, fields, draft);
      else if (Object.keys(changes).length) await changeRecorder(network, knownRecorder.id, changes);
      setSaved(true);
      if (!knownRecorder) loadData?.();
      return signInToRecorder(network, fields.nvrIp);
    },
    cameraKey(network),
    ({ isConnected, text }) => {
      if (isConnected) toast.success(t(knownRecorder ? 'ipc.editSuccess' : 'ipc.addSuccess'));
      else
        toast.showCenterTips(sentences(t(knownRecorder ? 'ipc.editSuccess1' : 'ipc.addSuccess1'), text), 4 * SECOND_MS);
      back(route);
    },
  );
  useHeader({
    title: t(knownRecorder ? 'ipc.editNVR' : 'NetInfoDetail.NVRs'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isTyped({ changes }) && !isSaved && !save.isBusy),
  });
  const agreement = useAgreement(network);
  const onSave = () => {
    setChecked(true);
    if (Object.keys(wrong).length) return;
    if (knownRecorder) save.run();
    else agreement.run(() => save.run());
  };
  return (
    <Screen
      foot={
        lookOnlyNote(network) ?? (
          <Button type="primary" loading={save.isBusy || agreement.isBusy} onPress={onSave}>
            {t('common.save')}
          </Button>
        )
      }
    >
      {save.isBusy && isSaved ? <Notice tone="primary" text={t('ipc.savedSigningIn')} /> : null}
      <Card>
        <RecorderForm
          fields={fields}
          isSaved={!!knownRecorder}
          needsName
          isBusy={save.isBusy}
          wrong={isChecked ? wrong : {}}
          onChange={(change) => setChanges((current) => ({ ...current, ...change }))}
        />
      </Card>
    </Screen>
  );
}
