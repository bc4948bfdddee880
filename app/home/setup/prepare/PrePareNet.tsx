import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import { type HomeRouter, homeRouters } from './homeRouters';

/** Asks for the model of the new router, then explains how to connect its cables before the setup goes on. */
export default function PrePareNet({ route }: ScreenProps<'PrePareNet'>) {
  const t = I18n.t;
  const [selectedRouter, setSelectedRouter] = useState<HomeRouter>();
  /** What the user enters on the next pages is kept with it, until he leaves this one. */
  const [setup] = useState(() => ({}));
  const [checked, setChecked] = useState({ item1: false, item2: false });
  const onBack = () => (selectedRouter ? setSelectedRouter(undefined) : back());
  useHeader({ title: t('createNet.preparePageTitle'), onBack });
  useBackButton(onBack);

  const choose = (router: HomeRouter) => {
    trackEvent(eventRecords.evClickNwSelectDevType, { devType: router.name });
    setSelectedRouter(router);
  };
  const toggle = (item: keyof typeof checked) => {
    const newChecked = { ...checked, [item]: !checked[item] };
    trackEvent(eventRecords.evClickNwCheckList, newChecked);
    setChecked(newChecked);
  };

  if (!selectedRouter) {
    return (
      <Screen>
        <Text role="heading" style={type.title}>
          {t('newNetwork.seletByProductTips')}
        </Text>
        {homeRouters.map((router) => (
          <Card key={router.name} onPress={() => choose(router)}>
            <View style={styles.router}>
              <Image source={deviceTypeImg(router.name)} resizeMode="contain" style={styles.model} />
              <Text style={[type.name, styles.fill]}>{router.name}</Text>
              <Iconfont name="youbian" size={22} color={Colors.text3} />
            </View>
          </Card>
        ))}
        <Text style={type.note}>{t('createNet.modelOnLabel')}</Text>
      </Screen>
    );
  }

  const goOn = () => {
    trackEvent(eventRecords.evClickNwPreNext);
    navigate('ConnectWifi', { ...route.params, setup, selectProduct: selectedRouter });
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={goOn}>
          {t('common.next')}
        </Button>
      }
    >
      <View>
        <Text style={type.note}>{t('createNet.firstStep')}</Text>
        <Text role="heading" style={type.title}>
          {t('createNet.prepareTipsTile')}
        </Text>
      </View>
      <Card>
        <Picture source={selectedRouter.guideImg} style={styles.guide} />
      </Card>
      <Rows>
        {(['item1', 'item2'] as const).map((item, index) => (
          <Row
            key={item}
            title={t(`createNet.prepareCheckList${index + 1}`)}
            several
            chosen={checked[item]}
            onPress={() => toggle(item)}
          />
        ))}
      </Rows>
    </Screen>
  );
}

const styles = StyleSheet.create({
  router: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  model: { width: 72, height: 56 },
  fill: { flex: 1 },
  guide: { maxWidth: 320, alignSelf: 'center' },
});
