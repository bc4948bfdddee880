import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { onDeleteItem } from '#/features/projectHome';
import { isNameUnsure, setNetworkName } from '#/model/settings/setNetworkName';
import { isShared } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { isLookOnly, LookOnly } from '../../shared/LookOnly';

/** Whether another of the user's homes has this name. */
const isTaken = (name: string, lnid: NetworkRecord['lnid']) => {
  const isOwn = isOwnedBy(getOwner());
  const isNamesake = (home: NetworkRecord) =>
    home.networkName === name && home.lnid !== lnid && home.syncNimboStatus !== 'DELETE' && isOwn(home);
  return networkStore.queryNetwork({ filter: isNamesake }).length > 0;
};

/** Lets the user rename a home, or remove it from his homes. */
export default function NetWorkEdit({ route }: ScreenProps<'NetWorkEdit'>) {
  const t = I18n.t;
  const { network } = route.params;
  const { lnid } = network;
  const [name, setName] = useState(network.networkName ?? '');
  const typedName = name.trim();
  const [fault, setFault] = useState('');
  // Closes the page once the home has been removed.
  useEffect(() => {
    const isStillStored = () =>
      networkStore.queryNetwork({
        filter: (otherNetwork) => otherNetwork.lnid === lnid && otherNetwork.syncNimboStatus !== 'DELETE',
      }).length > 0;
    const listener = networkStore.addListener('change', () => {
      if (!isStillStored()) back(route);
    });
    return () => listener.remove();
  }, [lnid, route]);

  const [saveFault, setSaveFault] = useState<string>();
  const save = useWrite(
    async () => {
      trackEvent(eventRecords.ChangeNetName, undefined, { network, fromNimbo: true });
      await setNetworkName(network, typedName);
    },
    [],
    () => {
      toast.success(t('common.setSuccess'));
      back(route);
    },
    { setFault: setSaveFault },
  );
  const isChanged = typedName !== (network.networkName ?? '');
  // If a new name was sent and no answer came, the cloud may have it. Then the old one can be saved again.
  const isNameKept = !isChanged && !isNameUnsure(network);
  useHeader({ title: t('homeEdit.title'), onBack: useWayBack(route, isChanged && !save.isBusy) });
  const submit = () => {
    const isNameTaken = isTaken(typedName, lnid);
    setFault(isNameTaken ? t('validate.projectRedundant') : '');
    if (!isNameTaken) save.run();
  };
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button
          type="primary"
          loading={save.isBusy}
          disabled={!typedName || isNameKept || isLookOnly(network)}
          onPress={submit}
        >
          {t('common.save')}
        </Button>
      }
    >
      <LookOnly network={network} />
      <Card>
        <Field label={t('homeEdit.name')} error={fault || saveFault}>
          <Input
            value={name}
            onChangeText={(text) => {
              setName(text);
              setFault('');
              setSaveFault(undefined);
            }}
            clear
            maxLength={64}
            placeholder={t('homeEdit.example')}
          />
        </Field>
      </Card>
      <Rows note={t(isShared(network) ? 'homeEdit.unfollowNote' : 'homeEdit.removeNote')}>
        <Row title={t('homeEdit.remove')} danger arrow={false} onPress={() => onDeleteItem(network)} />
      </Rows>
    </Screen>
  );
}
