/*
 * Lets the user design a poster and saves it before the next step opens. Edits go into `design`,
 * from which the layout choice, the fields and the preview are drawn. "Next" sends it through one
 * `contentSaver` kept for the life of the form, then marks it as saved and navigates. Whether the
 * cloud had the poster before travels along as `isEdit`, which decides how the next form reads and
 * saves its own page.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { CompareTwoObj } from '#/core/helpers/data';
import { navigate, type ScreenProps } from '#/core/navigation';
import { type EventRecord, eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { contentSaver } from './contentSaver';
import { LogoField } from './LogoField';
import type { PosterPicture } from './Poster';
import { PreviewQrCode } from './PreviewQrCode';
import { pickPicture } from './pickPicture';
import type { Template } from './posterSizes';
import { postersKey, savePoster } from './posters';
import { Steps } from './Steps';
import { TemplateChoice } from './TemplateChoice';

/**
 * Limits the input and appears in its counter, for example "5/20". Both count UTF-16 units, so
 * many emoji take two or more.
 */
const MAX_SLOGAN_LENGTH = 20;

/**
 * The layout and slogan must be present, the slogan as an empty text if there is none, because the
 * counter reads its length.
 */
export type Design = { selectTmp: Template; slogan: string; imageLogo?: PosterPicture };

/**
 * `stored` is only the starting value: a later change of it doesn't reach a form that is already
 * open.
 */
type Props = { route: ScreenProps<'CustomizeQrCode'>['route']; stored: Design };

/**
 * Gives the design the names that are saved. A missing logo becomes `null`, a value of its own
 * that says there is no picture. The layout isn't included, as it is added at each `savePoster`.
 */
const contentOf = ({ slogan, imageLogo }: Design) => ({ materialTitle: slogan, picture: imageLogo?.path ?? null });

/**
 * The form for the layout, slogan and logo of a Wi-Fi's poster, with a preview. "Next" saves them and leads to the
 * page that guests see once they are connected.
 */
export function PosterForm({ route, stored }: Props) {
  const t = I18n.t;
  const { network, fromNimbo, selectWifi, loadData, isEdit = false } = route.params;
  const [design, setDesign] = useState(stored);
  // The design as last saved, at first the stored one. It is compared with `design` to find
  // unsaved changes, so someone who comes back from the next step has none.
  const [savedDesign, setSavedDesign] = useState(stored);
  const [isPreviewOpen, openPreview] = useState(false);
  const { selectTmp, slogan, imageLogo } = design;
  // Merges into the design of the moment. `pickLogo` calls this after a wait, and a merge into the
  // design it started with would lose a slogan typed meanwhile.
  const change = (part: Partial<Design>) => setDesign((current) => ({ ...current, ...part }));
  const track = (event: EventRecord<never>) => trackEvent(event, undefined, { network, fromNimbo });
  // A new poster is saved whole, one that the cloud has already only where it has changed.
  const [saveContent] = useState(() => contentSaver(isEdit ? contentOf(stored) : undefined));

  const pickLogo = async () => {
    const purpose = t('scanConnectWifi.uploadQrCodeCover');
    const picture = await pickPicture(eventRecords.evClickSelectLogo, purpose, { network, fromNimbo });
    // If no picture comes back, the present logo stays. Without the check it would be removed.
    if (picture) change({ imageLogo: picture });
  };
  /** Saves the poster's design, and then opens the next step: the page that guests see once they are connected. */
  const saving = useWrite(
    async () => {
      // All texts are needed in case another user has deleted the poster meanwhile.
      const texts = { materialNote: selectTmp, materialTitle: slogan };
      // If this throws, the lines below don't run, and the design still counts as unsaved.
      const wasSavedBefore = await saveContent(contentOf(design), (changes) =>
        savePoster(network, selectWifi, texts, { materialNote: selectTmp, ...changes }),
      );
      // Takes the same `design` that was sent above, not whatever the form may hold by now.
      setSavedDesign(design);
      // Optional and not awaited, so the next step doesn't wait for it.
      loadData?.();
      return wasSavedBefore;
    },
    postersKey(network),
    (wasSavedBefore) =>
      navigate('WifiConnectSuccess', {
        network,
        fromNimbo,
        selectWifi,
        loadData,
        selectTmp,
        slogan,
        imageLogo,
        // Only then may the cloud have pictures for the next steps.
        isEdit: wasSavedBefore,
      }),
  );
  // If there is a note, it takes the place of the buttons and makes the form read-only, and
  // `useWayBack` is told of no unsaved changes.
  const lookOnly = lookOnlyNote(network);
  useHeader({
    title: t('scanConnectWifi.customizeQrCodePage'),
    onBack: useWayBack(route, !lookOnly && !CompareTwoObj(design, savedDesign) && !saving.isBusy),
  });
  const next = () => {
    // Recorded before the save starts, so attempts that fail count too.
    track(eventRecords.evClickLogoPageNext);
    saving.run();
  };
  const preview = () => {
    track(eventRecords.evClickPreView);
    openPreview(true);
  };
  // Leaves out the layout, since `TemplateChoice` takes it as `value` and the preview gets it
  // separately.
  const content = { network, selectWifi, slogan, imageLogo };
  return (
    <>
      <Screen
        isLocked={saving.isBusy}
        top={<Steps step={0} />}
        isReadOnly={!!lookOnly}
        foot={
          lookOnly ?? [
            <Button key="preview" onPress={preview}>
              {t('scanConnectWifi.preview')}
            </Button>,
            <Button key="next" type="primary" loading={saving.isBusy} onPress={next}>
              {t('common.next')}
            </Button>,
          ]
        }
      >
        <Card title={t('scanConnectWifi.selectQrCodeTmp')}>
          <TemplateChoice {...content} value={selectTmp} onChange={(template) => change({ selectTmp: template })} />
        </Card>
        <Card style={styles.form}>
          <Field label={t('scanConnectWifi.slogan')} help={`${slogan.length}/${MAX_SLOGAN_LENGTH}`}>
            <Input
              value={slogan}
              maxLength={MAX_SLOGAN_LENGTH}
              autoCapitalize="sentences"
              placeholder={t('scanConnectWifi.pleaceInputSloan')}
              onChangeText={(text) => change({ slogan: text })}
            />
          </Field>
          <Field label={t('scanConnectWifi.brandLogo')}>
            <LogoField
              value={imageLogo}
              onPick={() => void pickLogo()}
              onRemove={() => {
                track(eventRecords.evClickDeleteLogo);
                // The explicit `undefined` overwrites the logo in the merge, and `contentOf` turns
                // it into `null` at the next save.
                change({ imageLogo: undefined });
              }}
            />
          </Field>
        </Card>
      </Screen>
      {isPreviewOpen ? (
        <PreviewQrCode {...content} selectTmp={selectTmp} closeCallback={() => openPreview(false)} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ form: { gap: space.l } });
