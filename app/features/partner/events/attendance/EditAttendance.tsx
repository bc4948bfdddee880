import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ImageUploader, type UploadPicture } from '#/components/media/ImageUploader';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { EVENTS_KEY } from '../lists/useEvents';
import { SignedInScreen } from '../SignedInScreen';
import { Faces } from './Faces';
import { findPlace } from './findPlace';
import { NoEventChosen } from './NoEventChosen';
import { PlaceMap } from './PlaceMap';
import { uploadReport } from './uploadReport';

/** The report takes up to three pictures, each with its own control. */
const pictureIndexes = [0, 1, 2];

const MAX_PLACE_LENGTH = 200;

/** Lets the organiser of an event report how it went. Pictures and a score are required; he can add the place. */
export default function EditAttendance({ route: { key, params } }: ScreenProps<'EditAttendance'>) {
  const t = I18n.t;
  const workshopCode = params?.workshopCode ?? '';
  const [pictures, setPictures] = useState<Record<number, UploadPicture | undefined>>({});
  const [location, setLocation] = useState('');
  /** The place on the map. It doesn't change with each letter. */
  const [mapPlace, setMapPlace] = useState('');
  const [score, setScore] = useState(0);
  /** The user has tried to send the report, so that errors are shown. */
  const [isChecked, setChecked] = useState(false);
  const chosenPictures = pictureIndexes.flatMap((index) => pictures[index] ?? []);
  /** The next picture that can be added. */
  const freeIndex = pictureIndexes.find((index) => !pictures[index]);
  const faults = {
    pictures: chosenPictures.length ? undefined : t('Workshop.pictureNeeded'),
    score: score ? undefined : t('Workshop.scoreNeeded'),
  };
  const locating = useWrite(findPlace, [], (place) => {
    setLocation(place.slice(0, MAX_PLACE_LENGTH));
    setMapPlace(place);
  });
  const upload = useWrite(
    async () => {
      await uploadReport({ workshopCode, location, score, pictures: chosenPictures });
      // Pictures take long: the user may have left the screen.
      toast.showCenterTips(t('Workshop.uploaded'));
    },
    [EVENTS_KEY],
    () => back({ key }),
  );
  const isFilledIn = !!(chosenPictures.length || location || score);
  const onBack = useWayBack({ key }, isFilledIn && !upload.isBusy);
  useHeader({ title: t('Workshop.uploadInfo'), onBack });
  if (!workshopCode) return <NoEventChosen />;
  const submit = () => (faults.pictures || faults.score ? setChecked(true) : upload.run());
  return (
    <SignedInScreen
      isLocked={upload.isBusy}
      foot={[
        <Button key="cancel" onPress={onBack ?? (() => back({ key }))}>
          {t('common.cancel')}
        </Button>,
        <Button key="send" type="primary" loading={upload.isBusy} onPress={submit}>
          {t('common.confirm')}
        </Button>,
      ]}
    >
      <Card>
        <Field label={t('Workshop.pictures')} required error={isChecked ? faults.pictures : undefined}>
          <View style={styles.pictures}>
            {pictureIndexes
              .filter((index) => pictures[index] || index === freeIndex)
              .map((index) => (
                <ImageUploader
                  key={index}
                  onImgUpload={(picture) =>
                    setPictures((current) => ({
                      ...current,
                      [index]: 'uri' in picture ? (picture as UploadPicture) : undefined,
                    }))
                  }
                />
              ))}
          </View>
        </Field>
        <Field label={t('Workshop.location')}>
          <Input
            value={location}
            editable={!locating.isBusy}
            maxLength={MAX_PLACE_LENGTH}
            onChangeText={setLocation}
            onBlur={() => setMapPlace(location.trim())}
            unit={
              locating.isBusy ? (
                <ActivityIndicator size="small" />
              ) : (
                <Press reach={10} aria-label={t('Workshop.locate')} onPress={locating.run}>
                  <Iconfont name="onsite" color={Colors.primary5} />
                </Press>
              )
            }
          />
          {mapPlace ? <PlaceMap key={mapPlace} place={mapPlace} /> : null}
        </Field>
        <Field label={t('Workshop.howWasIt')} required error={isChecked ? faults.score : undefined}>
          <Faces label={t('Workshop.howWasIt')} value={score} onChange={setScore} />
        </Field>
      </Card>
    </SignedInScreen>
  );
}

const styles = StyleSheet.create({ pictures: { flexDirection: 'row', gap: space.m } });
