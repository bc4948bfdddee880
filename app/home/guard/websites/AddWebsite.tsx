import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { sameMac } from '#/core/helpers/mac';
import { clientName } from '#/core/helpers/staInfo';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { blockWebsite } from '../changeGuard';
import { guardKey, showGuardChange, useGuarded } from '../useGuarded';
import { websiteOf } from './website';

/** Asks for the address of a website, and blocks it for the client. */
export default function AddWebsite({ route }: ScreenProps<'AddWebsite'>) {
  const t = I18n.t;
  const { network, mac } = route.params;
  const client = useGuarded(network).data?.staList.find((otherClient) => sameMac(otherClient.mac, mac));
  useHeader({ title: t('guardKid.addWebsite'), subtitle: client && clientName(client) });
  const [typedAddress, setTypedAddress] = useState('');
  const [isChecked, setChecked] = useState(false);
  const website = websiteOf(typedAddress);
  const [fault, setFault] = useState<string>();
  const { run, isBusy } = useWrite(
    async () => {
      if (!client) return;
      await blockWebsite(network, client, website, true);
      showGuardChange(network, mac, ({ auditPolicy, ...guard }) => {
        const otherWebsites = auditPolicy?.urlFbtList?.filter((blockedWebsite) => blockedWebsite !== website) ?? [];
        return {
          ...guard,
          auditPolicy: { id: 0, ...auditPolicy, urlFbtEnable: true, urlFbtList: [...otherWebsites, website] },
        };
      });
    },
    guardKey(network),
    () => back(route),
    { setFault },
  );
  const save = () => {
    setChecked(true);
    if (website) run();
  };
  return (
    <Screen
      isLocked={isBusy}
      foot={
        <Button type="primary" loading={isBusy} disabled={!client} onPress={save}>
          {t('guardKid.blockWebsite')}
        </Button>
      }
    >
      <Card>
        <Field
          label={t('guardKid.address')}
          help={t('guardKid.addressHelp')}
          error={isChecked && !website ? t('guardKid.addressWrong') : undefined}
        >
          <Input
            value={typedAddress}
            onChangeText={(text) => {
              setTypedAddress(text);
              setFault(undefined);
            }}
            placeholder="example.com"
            keyboardType="url"
            autoCorrect={false}
            autoFocus
            clear
            returnKeyType="done"
            onSubmitEditing={save}
          />
        </Field>
      </Card>
      {fault ? <Notice tone="danger" text={fault} /> : null}
    </Screen>
  );
}
