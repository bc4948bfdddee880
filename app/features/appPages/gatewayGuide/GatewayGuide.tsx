/*
 * Draws four numbered instructions, whose texts are found by their number, above a button that
 * leads to the gateway's page. It keeps no state and does not check whether a step has been done,
 * so the button can be pressed at any time.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Each number needs its own text, here from `gatewayGuide.step1` to `gatewayGuide.step4`, so a
 * change of the count needs a change of the texts, too.
 */
const STEP_COUNT = 4;

/** Explains step by step how to set up the gateway on its own web page, and opens that page. */
export default function GatewayGuide() {
  useHeader({ title: I18n.t('gatewayGuide.setUpTitle') });
  // The address is passed to a screen of the application, together with the title to show there.
  const openPage = () =>
    navigate('OvraViewCommon', { title: I18n.t('utils.gateway'), key: 'gateway', url: Urls.kestro });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={openPage}>
          {I18n.t('gatewayGuide.openPage')}
        </Button>
      }
    >
      <Card>
        {Array.from({ length: STEP_COUNT }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the steps keep their order
          <View key={index} style={styles.step}>
            <View style={styles.number}>
              <Text style={styles.digit}>{index + 1}</Text>
            </View>
            <Text style={styles.text}>{I18n.t(`gatewayGuide.step${index + 1}`)}</Text>
          </View>
        ))}
      </Card>
    </Screen>
  );
}

/**
 * Half of 24 as the radius makes the number's background a circle. `flex: 1` keeps a long text in
 * the space beside it, where it wraps.
 */
const styles = StyleSheet.create({
  step: { flexDirection: 'row', gap: space.m },
  number: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: Colors.primary1,
  },
  digit: { ...type.label, color: Colors.primary5 },
  text: { ...type.text, flex: 1, paddingTop: 2 },
});
