import { useEffect, useState } from 'react';
import { addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { CompareTwoObj } from '#/core/helpers/data';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { filmAddress } from '#/services/cloud/publishedContent';
import { film } from './helpFilm';
import { faultsOf, formOf, newTarget, saveTarget, type TargetForm, targetsKey } from './targets';

const showFilm = (isShown: boolean) =>
  store.dispatch(
    appActions.toggleHelpVedioFloatWindow({
      showHelpVedioFloatWindow: isShown,
      vedioUrl: filmAddress(film),
      vedioMsg: { name: I18n.t('domain.teleManage'), configStep: I18n.t('common.configing'), ...film },
    }),
  );

/**
 * Lets the user add a device of the network that he wants to reach from anywhere, or edit it: its name, kind, address
 * and port. Meanwhile, a help film floats above the page, except in the international edition.
 */
export default function CustomTunnelManager({ route }: ScreenProps<'CustomTunnelManager'>) {
  const t = I18n.t;
  const { network, fromNimbo, tunnel, loadData } = route.params;
  useEffect(() => {
    showFilm(!Constant.isIntlVersion());
    return () => void showFilm(false);
  }, []);

  const [formBefore] = useState(() => (tunnel ? formOf(tunnel) : newTarget));
  const [form, setForm] = useState(formBefore);
  /** What the form has sent. The cloud may have it, even without an answer. */
  const [sentForms] = useState<TargetForm[]>([]);
  /** The user has pressed "Save", so that errors are shown. */
  const [isChecked, setChecked] = useState(false);
  const change = (fields: Partial<TargetForm>) => setForm((current) => ({ ...current, ...fields }));
  const faults = faultsOf(form);
  const shownFaults: Partial<typeof faults> = isChecked ? faults : {};

  const save = useWrite(
    async () => {
      await saveTarget(network, form, tunnel, sentForms);
      loadData?.();
      trackEvent(eventRecords.evClickSaveDev, { ...tunnel }, { network, fromNimbo });
    },
    targetsKey(network),
    () => {
      toast.success(t('IpManager.saveSuccess'));
      back({ key: route.key });
    },
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  useHeader({
    title: t(`sceneConfig.${tunnel ? 'editRemoteDev' : 'addRemoteDev'}`),
    subtitle: network.networkName,
    onBack: useWayBack(route, !CompareTwoObj(form, formBefore) && !lookOnly && !save.isBusy),
  });
  const pressSave = () => {
    setChecked(true);
    if (!Object.values(faults).some(Boolean)) save.run();
  };
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button type="primary" loading={save.isBusy} onPress={pressSave}>
            {t('common.save')}
          </Button>
        )
      }
    >
      <Card>
        <Field label={t('sceneConfig.remark')} error={shownFaults.name}>
          <Input
            value={form.name}
            onChangeText={(name) => change({ name })}
            placeholder={t('sceneConfig.remarkTip')}
            clear
          />
        </Field>
        <Field label={t('sceneConfig.deviceType')}>
          <Segments
            value={form.icon}
            onChange={(icon) => change({ icon })}
            options={[
              { value: 'NVR', label: t('sceneConfig.recorder') },
              { value: 'SERVER', label: t('sceneConfig.otherVendor') },
            ]}
          />
        </Field>
        <Field label={t('sceneConfig.internalIp')} help={t('sceneConfig.internalIpHelp')} error={shownFaults.ip}>
          <Input
            value={form.ip}
            onChangeText={(ip) => change({ ip })}
            placeholder={t('sceneConfig.internalIpTip')}
            keyboardType={addressKeyboard}
            autoCorrect={false}
          />
        </Field>
        <Field label={t('sceneConfig.port')} help={t('sceneConfig.portTips')} error={shownFaults.port}>
          <Input
            value={form.port}
            onChangeText={(port) => change({ port })}
            placeholder="80"
            keyboardType="number-pad"
          />
        </Field>
      </Card>
    </Screen>
  );
}
