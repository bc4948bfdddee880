/*
 * Collects a subject, a mail address, a message and pictures, and sends them in two stages. First
 * `useWrite` uploads the pictures one after another and gathers their ids; then the form is
 * dispatched as a `suggestion` action, whose handling goes on outside this component. `isBusy`
 * covers the first stage and `isSending` the second, so the screen stays locked across both.
 * Nothing is dispatched if a picture fails.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ImageUploader, type UploadPicture } from '#/components/media/ImageUploader';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getSession } from '#/services/cloud/pageSession';
import { feedbackForm } from './feedbackForm';
import { keepPicture } from './keepPicture';
import { useSending } from './useSending';

const places = [0, 1, 2];
/**
 * 2 * 1024 * 1024, which is 2 MiB for each picture.
 */
const MAX_PICTURE_BYTES = 2097152;

/** An uploader reports an empty record if its picture was removed. */
type Upload = UploadPicture | Record<string, never>;
/**
 * Tells a picture from an empty record and from a place never used, which is undefined.
 */
const isPicture = (upload?: Upload): upload is UploadPicture => !!upload && 'uri' in upload;

const isMail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);

/**
 * The feedback form of the international edition. Signed-in users can add up to three pictures. The application's log
 * is sent along.
 */
export default function Feedback({ route }: ScreenProps<'Feedback'>) {
  const { nimboAuth } = store.getState().app;
  const [subject, setSubject] = useState('');
  const [mail, setMail] = useState(nimboAuth?.account ?? '');
  const [content, setContent] = useState('');
  // Keyed by place, so removing one picture doesn't move the others.
  const [pictures, setPictures] = useState<Record<number, Upload>>({});
  // The first place without a picture, where the next uploader appears. With pictures in 0 and 2
  // it is 1; with all three filled it is undefined, and no empty uploader is shown.
  const freePlace = places.find((index) => !isPicture(pictures[index]));
  // Keeps the fields free of errors until the user has pressed send once. After that they follow
  // the typing.
  const [hasTried, setHasTried] = useState(false);
  const faults = {
    mail: isMail(mail.trim()) ? undefined : I18n.t('FeedbackIntl.mailError'),
    content: content.trim() ? undefined : I18n.t('suggestion.missing'),
  };
  const { isSending, noteStart } = useSending();
  const { run, isBusy } = useWrite(
    async () => {
      // Starts empty on each run, so a retry after a failure doesn't send ids twice.
      const imgidList: string[] = [];
      try {
        for (const picture of Object.values(pictures)) {
          if (isPicture(picture)) imgidList.push(await keepPicture(picture));
        }
      } catch (error) {
        console.log('a picture could not be sent', error instanceof Error ? error.message : error);
        // Without a login, the error itself says so.
        throw getSession().key ? new Error(I18n.t('FeedbackIntl.notUploaded')) : error;
      }
      // The form has no field for the subject, so it goes above the message: "Wifi" and "It drops"
      // become "Wifi", an empty line, then "It drops". A blank subject adds nothing.
      const text = subject.trim() ? `${subject.trim()}\n\n${content}` : content;
      // `page` is closed in the end. The user may be on another one by now.
      const form = feedbackForm({ content: text, contact: mail, imgidList });
      store.dispatch(appActions.suggestion({ ...form, page: { key: route.key } }));
      noteStart();
    },
    [],
    undefined,
    { name: 'feedback' },
  );
  const sending = isSending || isBusy;
  // A changed subject or address alone doesn't count as content.
  const hasContent = !!content.trim() || Object.values(pictures).some(isPicture);
  useHeader({ title: I18n.t('FeedbackIntl.title'), onBack: useWayBack(route, hasContent && !sending) });
  const send = () => {
    setHasTried(true);
    // The address comes first, as on the screen, so only one fault is told at a time.
    const fault = faults.mail ?? faults.content;
    // The wrong field may be out of sight.
    if (fault) toast.showCenterTips(fault);
    else run();
  };
  return (
    <Screen
      isLocked={sending}
      foot={
        <Button type="primary" loading={sending} onPress={send}>
          {I18n.t('suggestion.send')}
        </Button>
      }
    >
      <Card>
        <Field label={I18n.t('FeedbackIntl.subject')}>
          <Input value={subject} onChangeText={setSubject} maxLength={100} style={styles.line} />
        </Field>
        <Field label={I18n.t('FeedbackIntl.mail')} required error={hasTried ? faults.mail : undefined}>
          <Input value={mail} onChangeText={setMail} keyboardType="email-address" maxLength={100} style={styles.line} />
        </Field>
        <Field label={I18n.t('suggestion.content')} required error={hasTried ? faults.content : undefined}>
          <Input
            multiline
            value={content}
            onChangeText={setContent}
            maxLength={1000}
            placeholder={I18n.t('suggestion.placeholder')}
            style={styles.text}
          />
        </Field>
        {nimboAuth ? (
          <Field label={I18n.t('components.pictures')} help={I18n.t('FeedbackIntl.picturesHelp')}>
            <View style={styles.pictures}>
              {places
                .filter((index) => isPicture(pictures[index]) || index === freePlace)
                .map((index) => (
                  <ImageUploader
                    key={index}
                    sizeLimit={MAX_PICTURE_BYTES}
                    onImgUpload={(picture) => setPictures((current) => ({ ...current, [index]: picture }))}
                  />
                ))}
            </View>
          </Field>
        ) : null}
      </Card>
      <Text style={type.note}>{I18n.t('suggestion.logNote')}</Text>
    </Screen>
  );
}

const styles = StyleSheet.create({
  line: { height: 50 },
  text: { height: 160 },
  pictures: { flexDirection: 'row', gap: space.m },
});
