/*
 * Puts the answer that the route asks for on top and the others below it. A caller that passes
 * `onRefreshFunc` also gets a button for a new search: it reads the current Wi-Fi name, closes
 * this page and hands the name back to the caller. Without the callback there is no foot at all. A
 * link at the end leads to the general questions.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { readCurrentSsid } from '#/services/device/phoneWifi';

/**
 * Callers choose by position, so the order is part of the route's contract. Each name also
 * completes two text keys: `Power` needs `Faq.devPower` and `Faq.devPowerAnswer`.
 */
const questions = ['Power', 'Missing', 'Foreign', 'Light'];

/** Explains why fewer devices may be found than were installed. The answer that the user came for is the first. */
export default function FaqDevice({ route }: ScreenProps<'FaqDevice'>) {
  const navigation = useNavigation();
  const { index = 0, onRefreshFunc } = route.params ?? {};
  // The form is opened without parameters, so the feedback names no network.
  const giveFeedback = () => {
    trackEvent(eventRecords.FaqForT, { fromPage: I18n.t('Faq.DevNumErrorPage') });
    navigate('Suggestion');
  };
  useHeader({
    title: I18n.t('Faq.DevNumError'),
    right: Constant.isIntlVersion() ? undefined : { label: I18n.t('Faq.feedbackqs'), onPress: giveFeedback },
  });
  // Reading the Wi-Fi name takes time, in which the user may leave. Without the check for focus,
  // `back` would then close some other screen and an unwanted search would start. The callback
  // runs last, when the way back has already been taken.
  const searchAgain = async () => {
    const ssid = await readCurrentSsid();
    if (!navigation.isFocused()) return;
    back();
    onRefreshFunc?.(ssid);
  };
  // An index outside the list falls back to the first name.
  const firstQuestion = questions[index] ?? questions[0];
  // Moves one name to the front and keeps the order of the rest: index 2 gives Foreign, Power,
  // Missing, Light.
  const sortedQuestions = [firstQuestion, ...questions.filter((name) => name !== firstQuestion)];
  return (
    <Screen
      foot={
        onRefreshFunc ? (
          <Button type="primary" onPress={() => void searchAgain()}>
            {I18n.t('Faq.searchAgain')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <Picture source={getImage(I18n.t('imgPath.NetInfoDetail_FindCamera_tipImg1'))} style={styles.picture} />
      </Card>
      {sortedQuestions.map((name) => (
        <Card key={name} title={I18n.t(`Faq.dev${name}`)}>
          <Text style={styles.answer}>{I18n.t(`Faq.dev${name}Answer`)}</Text>
        </Card>
      ))}
      <Press role="link" reach={8} onPress={() => navigate('Faq', { index: 0 })} style={styles.link}>
        <Text style={styles.linkText}>{I18n.t('Faq.qsNoBoktaNet')}</Text>
      </Press>
    </Screen>
  );
}

/**
 * The picture has a fixed height, so the answers below do not move when it appears.
 */
const styles = StyleSheet.create({
  picture: { width: '100%', height: 110 },
  answer: { ...type.text, color: Colors.text2 },
  link: { alignSelf: 'center', paddingVertical: 8 },
  linkText: { ...type.text, color: Colors.primary5 },
});
