import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { addVlan } from '#/components/switch/switchVlans';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import type { WithVlans } from './routes';
import { trackSwitch } from './trackSwitch';
import { checkVlanId } from './vlanMembers';

/** Gives the switch one more VLAN. */
export default function NewVlan({ route }: { route: { key: string; params: WithVlans } }) {
  const t = I18n.t;
  const { item, getVlanList } = route.params;
  useHeader({ title: t('switch.addVlan'), subtitle: item.aliasName });
  const [vlan, setVlan] = useState('');
  const [isChecked, setChecked] = useState(false);
  const fault = checkVlanId(vlan);
  const add = useWrite(
    async () => {
      const { success, msg } = await addVlan(route.params, vlan);
      if (!success) throw new Error(msg);
      trackSwitch(route.params, t('switch.portAddVlanSus'));
      getVlanList?.();
    },
    ['switchVlans', item.serialNumber],
    () => {
      toast.showCenterTips(t('common.addSuccess'));
      back(route);
    },
  );
  const confirm = () => {
    setChecked(true);
    if (!fault) add.run();
  };
  return (
    <Screen
      foot={
        <Button type="primary" loading={add.isBusy} onPress={confirm}>
          {t('common.add')}
        </Button>
      }
    >
      <Card>
        <Field label="VLAN" error={isChecked && fault ? fault : undefined}>
          <Input
            value={vlan}
            onChangeText={setVlan}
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
