import { useState } from 'react';
import { addressKeyboard } from '#/components/form/AddressFields';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { isValidIpAddress } from '#/core/helpers/ipv4';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { NoProject } from '../projects/NoProject';
import { nbDbGetDevice } from '../projects/nbDb';
import { useOlderBridge } from '../projects/olderBridge';
import { bridgeName } from '../projects/oneBridge';
import { useTypedText } from '../projects/useTypedText';
import { Answer } from './Answer';
import { pingFrom } from './pingFrom';

type Result = { ip: string; status: boolean };

/** Lets the user enter an address, which a wireless bridge then pings. Lists whether each address has answered. */
export default function PingTool({ route }: ScreenProps<'PingTool' | 'ConnectSetp'>) {
  const t = I18n.t;
  const mac = route.params?.mac ?? '';
  const bridge = nbDbGetDevice(null, null, mac);
  useHeader({
    title: t('netBridgeMng.pingTool1'),
    subtitle: bridge ? t('netBridgeMng.fromBridge', { name: bridgeName(bridge) }) : undefined,
  });
  const { typedText, setTypedText, fault, setFault } = useTypedText();
  const [records, setRecords] = useState<Result[]>([]);
  const runAtBridge = useOlderBridge({ mac }, { staysOnCancel: true });
  const [pingFault, setPingFault] = useState<string>();
  const ping = useWrite(
    async (ip: string) => ({ ip, status: await pingFrom(runAtBridge, ip) }),
    [],
    (result) => setRecords((current) => [...current, result]),
    { setFault: setPingFault },
  );
  if (!bridge) return <NoProject />;

  const start = () => {
    const isRight = isValidIpAddress(typedText);
    setFault(isRight ? '' : t(typedText ? 'netBridgeMng.ipIllegal' : 'netBridgeMng.pleaseFillIp'));
    if (isRight) ping.run(typedText);
  };
  return (
    <Screen
      foot={
        <Button type="primary" loading={ping.isBusy} onPress={start}>
          {t(ping.isBusy ? 'netBridgeMng.pinging' : 'netBridgeMng.begin')}
        </Button>
      }
    >
      <Card>
        <Field label={t('netBridgeMng.address')} help={t('netBridgeMng.inputIpToTest')} error={fault}>
          <Input
            value={typedText}
            onChangeText={(text) => setTypedText(text.trim())}
            onSubmitEditing={start}
            placeholder={t('netBridgeMng.forExampleAs19210')}
            keyboardType={addressKeyboard}
            clear
          />
        </Field>
      </Card>
      {pingFault ? <Notice tone="danger" text={pingFault} /> : null}
      {records.length ? (
        <Rows title={t('netBridgeMng.pingRecord')}>
          {records.map(({ ip, status }, index) => (
            <Row
              // biome-ignore lint/suspicious/noArrayIndexKey: the list only grows
              key={index}
              title={ip}
              right={<Answer status={status ? 'success' : 'fail'} />}
            />
          ))}
        </Rows>
      ) : null}
    </Screen>
  );
}
