import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import { type } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { setCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';

const ways = [
  { name: 'join', label: 'createNet3.connectToWiFi', picture: 'sonAdd' },
  { name: 'scan', label: 'createNet3.scanAndAdd', picture: 'scanAdd' },
] as const;

const tryDemo = () => {
  trackEvent(eventRecords.evClickDemo3);
  navigate('TryNetDemo');
};

const showModels = () => {
  trackEvent(eventRecords.evClickSupportModel);
  navigate('SONModelList');
};

/** Skips the preparation if the user has hidden it. */
const findNearby = () => {
  setCreateNetUuid(Date.now());
  navigate(store.getState().app.showNotice ? 'FindNetwork' : 'CreateNetPreWork');
};

/**
 * Explains the two ways of starting a project, one on each tab: join the Wi-Fi of its devices, or scan the code of the
 * first. The user can begin either way, unless `noShowDifferent` leaves only the texts.
 */
export default function Difference({ route }: ScreenProps<'Difference'>) {
  const t = I18n.t;
  const { onPressConnectToAdd, onPressScanToAdd, noShowDifferent: isOnlyText = false } = route.params;
  const [index, setIndex] = useState(0);
  const { name, picture } = ways[index] ?? ways[0];
  useHeader({ title: t('createNet3.different') });
  return (
    <Screen
      top={
        <Tabs tabs={ways.map(({ label }, value) => ({ value, label: t(label) }))} value={index} onChange={setIndex} />
      }
      foot={
        isOnlyText ? undefined : name === 'join' ? (
          [
            <Button key="demo" onPress={tryDemo}>
              {t('createNet3.tryDemo1')}
            </Button>,
            <Button key="create" type="primary" onPress={onPressConnectToAdd}>
              {t('createNet3.createProject1')}
            </Button>,
          ]
        ) : (
          <Button type="primary" onPress={onPressScanToAdd}>
            {t('createNet3.createProject2')}
          </Button>
        )
      }
    >
      <Card style={styles.card}>
        <Picture source={getImage(picture)} style={styles.picture} />
        <Text role="heading" style={[type.name, styles.centred]}>
          {t(`createNet3.way.${name}Title`)}
        </Text>
        <Text style={[type.text, styles.centred]}>{t(`createNet3.way.${name}Text`)}</Text>
      </Card>
      <Card title={t('createNet3.way.goodFor')}>
        <Text style={type.text}>{t(`createNet3.way.${name}For`)}</Text>
      </Card>
      <Rows>
        {name === 'join' ? (
          <>
            {isOnlyText ? null : <Row title={t('createNet3.findNearby')} onPress={findNearby} />}
            <Row title={t('createNet3.whichModels')} onPress={showModels} />
          </>
        ) : isOnlyText ? null : (
          <Row title={t('createNet3.withoutWifi')} onPress={() => navigate('CreateLoqPreWork')} />
        )}
      </Rows>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 180 },
  centred: { textAlign: 'center' },
});
