/*
 * Takes the user's text and an optional contact, and hands both to the store as one action. The
 * two inputs live in component state until the button is pressed, when `feedbackForm` trims them
 * and adds the account and the log. From then on `useSending` follows the store's flag, which
 * locks the screen and turns the button into a loading one until the flag falls.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { TextareaItem } from '#/components/kit/TextareaItem';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { feedbackForm } from './feedbackForm';
import { useSending } from './useSending';

/** A form for feedback in the user's own words. The application's log is sent along. */
export default function Suggestion({ route }: ScreenProps<'Suggestion'>) {
  // Opened without parameters, the form sends a new log and names no network.
  const { useCache = false, network } = route.params ?? {};
  const { isSending, noteStart } = useSending();
  const [content, setContent] = useState('');
  const [contact, setContact] = useState('');
  // The way back is told of unsent text: "abc" counts until it is being sent, while blanks alone
  // never count.
  useHeader({
    title: I18n.t('FeedbackIntl.title'),
    subtitle: network?.networkName,
    onBack: useWayBack(route, !!content.trim() && !isSending),
  });
  const [hasTried, setHasTried] = useState(false);
  // The error waits for the first attempt to send, then follows the text: it goes with the first
  // visible character and returns if the field is emptied.
  const fault = hasTried && !content.trim() ? I18n.t('suggestion.missing') : undefined;
  const send = () => {
    setHasTried(true);
    if (!content.trim()) return;
    // The action goes first, because `useSending` drops its mark in any render that finds the
    // store's flag down.
    store.dispatch(appActions.suggestion(feedbackForm({ content, contact, network, useCache })));
    noteStart();
  };
  return (
    <Screen
      isLocked={isSending}
      foot={
        <Button type="primary" loading={isSending} onPress={send}>
          {I18n.t('suggestion.send')}
        </Button>
      }
    >
      <Card>
        <TextareaItem
          rows={6}
          count={1000}
          value={content}
          onChange={setContent}
          error={fault}
          placeholder={I18n.t('suggestion.placeholder')}
        >
          {I18n.t('suggestion.content')}
        </TextareaItem>
        <Field label={I18n.t('suggestion.contact')} help={I18n.t('suggestion.contactHelp')}>
          <Input value={contact} onChangeText={setContact} maxLength={100} />
        </Field>
      </Card>
      <Text style={type.note}>{I18n.t('suggestion.logNote')}</Text>
    </Screen>
  );
}
