import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Answers } from '#/components/overlay/Answers';
import { Surface } from '#/components/overlay/Surface';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import type { ProviderLevel } from '#/features/company';

const levels: [ProviderLevel, string][] = [
  ['One', 'account.channelVAD'],
  ['Two', 'account.channelOther'],
];

type Props = { onConfirm: (level: ProviderLevel) => void };

/** A dialog in which the user chooses the rank of a service provider. */
function LevelQuestion({ onConfirm, close }: Props & { close: () => void }) {
  const t = I18n.t;
  const [level, setLevel] = useState<ProviderLevel>('One');
  const confirm = () => {
    close();
    onConfirm(level);
  };
  return (
    <Surface label={t('staffCompany.confirmCompanyLevel')} style={styles.box}>
      <Text role="heading" style={styles.title}>
        {t('staffCompany.confirmCompanyLevel')}
      </Text>
      <Rows>
        {levels.map(([value, name]) => (
          <Row key={value} title={t(name)} chosen={level === value} onPress={() => setLevel(value)} />
        ))}
      </Rows>
      <Answers
        buttons={[
          { text: t('common.cancel'), style: 'cancel', onPress: close },
          { text: t('staffCompany.confirmAndPass'), onPress: confirm },
        ]}
      />
    </Surface>
  );
}

/** Asks which rank a service provider is to have. Without an answer his request stays open. */
export const askProviderLevel = (onConfirm: Props['onConfirm']) => {
  overlays.show({ kind: 'element', render: (close) => <LevelQuestion onConfirm={onConfirm} close={close} /> });
};

const styles = StyleSheet.create({
  box: { padding: 20, gap: space.l },
  title: { ...type.header, textAlign: 'center' },
});
