/*
 * Reads a network's country and radio widths, lays the user's unsaved choices over them and writes
 * back only what differs from a baseline. The data in `query` and the local `choices` merge into
 * `state`, which feeds the rows, the picker and the save. A single picker serves the country and
 * the three radios, and `openPicker` tells it which of them is meant. Saving first checks that the
 * needed widths are there, then sends `change`, shows a message and leaves the page.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { changedIn } from '#/core/helpers/changedIn';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { placeName } from '#/core/text/placeName';
import { useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import {
  type RadioChange,
  type RadioState,
  readOfferedWidths,
  readRadioState,
  saveRadioState,
  type Widths,
} from './radioWidths';

/**
 * Counted from zero, so radio 0 has the title `netInfo.rf1ChannelWidth`. As 0 is a real choice,
 * `openPicker` must be compared with undefined and not tested for truth, or the first radio would
 * never open.
 */
type Radio = 0 | 1 | 2;
const radioTitles = ['netInfo.rf1ChannelWidth', 'netInfo.rf2ChannelWidth', 'netInfo.rf3ChannelWidth'] as const;

/**
 * An empty width stays empty and gets no unit; '80' is given the unit MHz.
 */
const widthText = (width: string) => (width === 'auto' ? I18n.t('netInfo.auto') : width && withUnit(width, 'MHz'));

/** The user's choices, with the widths that the chosen country offers. */
type Choices = RadioChange & Partial<Pick<RadioState, 'offeredWidths'>>;

/**
 * Leaves the country list and the offered widths out of the comparison with the baseline, because
 * only the country and the widths are saved.
 */
const formOf = ({ countryCode, widths }: RadioState) => ({ countryCode, widths });

/**
 * Lets the user set the network's country, and how wide the channels of its radios are. The country decides which
 * widths he can choose.
 */
export default function ChannelWidthSettings({ route }: ScreenProps<'ChannelWidthSettings'>) {
  const { network, fromNimbo } = route.params;
  // Only an explicit `false` from `mayWrite` makes the page read-only; an undefined answer leaves
  // it editable.
  const isReadOnly = fromNimbo && mayWrite(network) === false;
  // `fromNimbo` belongs to the key because `readRadioState` depends on it: the two ways of reading
  // must not share one cached answer.
  const key = ['radio widths', network.lnid, `${fromNimbo}`];
  const query = useRead(key, () => readRadioState(network, fromNimbo));
  const [choices, setChoices] = useState<Choices>({ widths: {} });
  /** What the user is choosing now. */
  const [openPicker, setOpenPicker] = useState<'country' | Radio>();

  const chooseCountry = useWrite(
    async (countryCode: string) => ({ countryCode, offered: await readOfferedWidths(network, fromNimbo, countryCode) }),
    [],
    (country) => setChoices((currentChoices) => ({ ...currentChoices, ...country })),
  );
  // Stays undefined while there is no data. Widths are merged radio by radio: if '20', '80' and
  // '160' were read and `choices.widths` is { 1: '40' }, the result is '20', '40', '160'. `widths`
  // has to follow `...choices`, whose sparse object would otherwise replace the whole list.
  const state = query.data && {
    ...query.data,
    ...choices,
    widths: query.data.widths.map((width, radio) => choices.widths[radio as Radio] ?? width) as Widths,
  };
  const form = state && formOf(state);
  const { base, noteTry } = useFormBaseline(form, query.data && formOf(query.data));
  // Compares the form with the baseline and not with the presses made, so picking a new width and
  // then the old one again leaves nothing to save. `countryCode` is left out when it is unchanged,
  // but `widths` is at least an empty object, which is why `isChanged` can count its keys.
  const change: RadioChange = {
    ...(form && base && form.countryCode !== base.countryCode && { countryCode: form.countryCode }),
    widths: form && base ? changedIn(form.widths, base.widths) : {},
  };
  const isChanged = !!change.countryCode || Object.keys(change.widths).length > 0;
  const save = useWrite(
    async (state: RadioState) => {
      // The first radio needs a width in any case, the second only if widths are offered for it.
      // Both checks throw before `noteTry`, so a form refused here isn't noted as an attempt.
      if (!state.widths[0]) throw new Error(I18n.t('netInfo.rf1ChannelNull'));
      if (state.offeredWidths[1].length && !state.widths[1]) throw new Error(I18n.t('netInfo.rf2ChannelNull'));
      noteTry();
      await saveRadioState(network, fromNimbo, change);
    },
    key,
    () => {
      toast.showCenterTips(I18n.t('netInfo.confSuccess5mEffect'));
      back(route);
    },
    { name: `radio widths ${network.lnid}` },
  );

  const onBack = useWayBack(route, isChanged && !save.isBusy);
  useHeader({ title: I18n.t('toolkit.radioSettings'), subtitle: network.networkName, onBack });
  // The picker answers with a position in the list, not with a value. `dataList` is made from
  // these options in the same order, so that position leads back to the value here.
  const pickerOptions = (): { value: string; label: string }[] => {
    if (!state || openPicker === undefined) return [];
    if (openPicker === 'country')
      return state.countries.map(({ shortName, name }) => ({ value: shortName, label: placeName(shortName, name) }));
    return state.offeredWidths[openPicker].map((width) => ({ value: width, label: widthText(width) }));
  };
  const currentValue =
    state && openPicker !== undefined && (openPicker === 'country' ? state.countryCode : state.widths[openPicker]);

  const choose = (value: string) => {
    // Picking the value that is already shown ends here, which spares a request when it is the
    // country.
    if (!state || openPicker === undefined || value === currentValue) return;
    if (openPicker === 'country') return chooseCountry.run(value);
    setChoices((currentChoices) => ({
      ...currentChoices,
      widths: { ...currentChoices.widths, [openPicker]: value },
    }));
  };

  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        isReadOnly ? undefined : (
          <Button
            type="primary"
            disabled={!isChanged || chooseCountry.isBusy}
            loading={save.isBusy}
            onPress={() => state && save.run(state)}
          >
            {I18n.t('common.save')}
          </Button>
        )
      }
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Reading query={query} failure={I18n.t('netInfo.getChannelWidthFailed')}>
        {() =>
          state && (
            <>
              {state.countries.length ? (
                <Rows>
                  <Row
                    title={I18n.t('netInfo.countryRegion')}
                    value={placeName(
                      state.countryCode,
                      state.countries.find(({ shortName }) => shortName === state.countryCode)?.name ??
                        state.countryCode,
                    )}
                    onPress={isReadOnly ? undefined : () => setOpenPicker('country')}
                  />
                </Rows>
              ) : null}
              <Rows>
                {([0, 1, 2] as const).map((radio) => {
                  const isOffered = state.offeredWidths[radio].length > 0;
                  const isThirdRadio = radio === 2;
                  // The third radio's row disappears when no width is offered for it. The rows of
                  // the first two stay, disabled and with a note that says why.
                  if (isThirdRadio && !isOffered) return null;
                  const countryNote = isOffered ? '' : 'netInfo.noSupport5GBand';
                  const note = isThirdRadio ? 'netInfo.supportOnRadio3' : countryNote;
                  return (
                    <Row
                      key={radio}
                      title={I18n.t(radioTitles[radio])}
                      note={note && I18n.t(note)}
                      value={widthText(state.widths[radio])}
                      disabled={!isOffered}
                      onPress={isOffered && !isReadOnly ? () => setOpenPicker(radio) : undefined}
                    />
                  );
                })}
              </Rows>
              {isReadOnly ? null : <Notice tone="primary" text={I18n.t('optimizeNet.briefLossNote')} />}
            </>
          )
        }
      </Reading>
      <ListPickerModal
        isOpen={openPicker !== undefined}
        modalTitle={
          openPicker === undefined
            ? ''
            : I18n.t(openPicker === 'country' ? 'netInfo.countryRegion' : radioTitles[openPicker])
        }
        initItem={pickerOptions().find(({ value }) => value === currentValue)?.label}
        dataList={pickerOptions().map(({ label }) => label)}
        onCloseModal={(confirmed, answer) => {
          // A position outside the list gives undefined, and then nothing is chosen. The picker
          // closes in either case.
          const value = answer && pickerOptions()[answer.scrollIndex]?.value;
          if (confirmed && value) choose(value);
          setOpenPicker(undefined);
        }}
      />
    </Screen>
  );
}
