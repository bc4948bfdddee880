import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Explains, as a list to tick off, how to prepare another router that is to join the home. */
export default function PrePareAddMesh({ route }: ScreenProps<'PrePareAddMesh'>) {
  const t = I18n.t;
  const { deviceList } = route.params.network as { deviceList?: unknown[] };
  const num = (deviceList?.length ?? 1) + 1;
  const [checked, setChecked] = useState([false, false]);
  useHeader({ title: t('createNet.preparePageTitle') });
  const toggle = (index: number) => setChecked(checked.map((isTrue, i) => (i === index ? !isTrue : isTrue)));
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => navigate('FindMeshDevice', route.params)}>
          {t('common.next')}
        </Button>
      }
    >
      <Text role="heading" style={type.title}>
        {t('createNet.prepareCheckListTitle')}
      </Text>
      <Card>
        <Picture
          source={{
            kind: 'chain',
            nodes: [
              { icon: 'router-wireless', label: 'picture.newRouter' },
              { icon: 'flash', label: 'picture.power' },
            ],
            links: 'cable',
          }}
          style={styles.picture}
        />
      </Card>
      <Rows>
        {checked.map((isChecked, index) => (
          <Row
            // biome-ignore lint/suspicious/noArrayIndexKey: always the same two
            key={index}
            title={t(`mesh.meshGuide${index + 1}`, { num })}
            several
            chosen={isChecked}
            onPress={() => toggle(index)}
          />
        ))}
      </Rows>
    </Screen>
  );
}

const styles = StyleSheet.create({ picture: { maxWidth: 300, alignSelf: 'center' } });
