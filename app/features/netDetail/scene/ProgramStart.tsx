import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getSmartSceneIntroduction } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import type { Launch } from './launching';

type Props = { launch: Launch; onStart: () => void; isBusy: boolean };

/** A programme that the network doesn't have yet: who else has it, and the way to it. */
export function ProgramStart({ launch: { network, program }, onStart, isBusy }: Props) {
  const t = I18n.t;
  const { key, name } = program;
  const { data } = useRead(['introduction', network.lnid, key], () =>
    callInTenant(network, () => getSmartSceneIntroduction(network, [key])),
  );
  const { businessDesc, totalNum } = data?.data?.[0] ?? {};
  return (
    <Card title={name} badge={<StatusBadge text={t('NetSceneSmart.notInUse')} />}>
      {businessDesc ? <Text style={type.text}>{businessDesc}</Text> : null}
      {totalNum ? (
        <Text style={type.text}>
          {t('NetSceneSmart.already')} <Text style={styles.count}>{totalNum}+</Text>{' '}
          {t('NetSceneSmart.configEnableTips')}
        </Text>
      ) : null}
      <Button type="primary" loading={isBusy} onPress={onStart}>
        {t('NetSceneSmart.enableScheme')}
      </Button>
    </Card>
  );
}

const styles = StyleSheet.create({ count: { fontWeight: '700' } });
