/*
 * Takes a VLAN number as text, checks it against the VLANs that the switch has, and sends it once
 * it has no fault. A successful write is tracked, has the opener read its list again, and closes
 * the screen with a message.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useVlans } from '#/components/switch/useVlans';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { switchVlansKey } from '#/model/readKeys';
import { addVlan, faultOfNewVlan } from '#/model/switch/vlans';
import type { VlanScreenParams } from './routes';
import { trackSwitch } from './trackSwitch';

/**
 * A form that adds a VLAN to a switch. The user types its number. What is wrong with that is shown once he has pressed
 * "Add".
 */
export default function NewVlan({ route }: { route: { key: string; params: VlanScreenParams } }) {
  const t = I18n.t;
  const { item, isFep, getVlanList } = route.params;
  useHeader({ title: t('switch.addVlan'), subtitle: getDeviceName(item) });
  const [typedVlan, setTypedVlan] = useState('');
  const [showsFault, setShowsFault] = useState(false);
  const { data } = useVlans(route.params);
  // Worked out anew at each render, so `confirm` finds the fault of the text as it stands. The
  // list is empty until the VLANs have been read.
  const fault = faultOfNewVlan(typedVlan, data?.vlans ?? [], isFep);
  const add = useWrite(
    async () => {
      // `confirm` lets only text without a fault get here; "20" is sent as the number 20.
      await addVlan(route.params, Number(typedVlan));
      trackSwitch(route.params, t('switch.portAddVlanSus'));
      // Not awaited, so the screen closes without waiting for the opener.
      getVlanList?.();
    },
    switchVlansKey(item),
    () => {
      toast.showCenterTips(t('common.addSuccess'));
      back(route);
    },
  );
  const confirm = () => {
    // Set before the test, so that a press with a fault shows the reason and sends nothing. The
    // keyboard's submit key takes the same path.
    setShowsFault(true);
    if (!fault) add.run();
  };
  return (
    <Screen
      isLocked={add.isBusy}
      foot={
        <Button type="primary" loading={add.isBusy} onPress={confirm}>
          {t('common.add')}
        </Button>
      }
    >
      <Card>
        <Field label="VLAN" error={showsFault && fault ? fault : undefined}>
          <Input
            value={typedVlan}
            onChangeText={setTypedVlan}
            placeholder="1-4094"
            keyboardType="number-pad"
            maxLength={4}
            onSubmitEditing={confirm}
          />
        </Field>
      </Card>
    </Screen>
  );
}
