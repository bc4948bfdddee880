/*
 * Edits four values, a channel and a power for each of two radios, starting from what the previous
 * page passed in `parentState`. `values` holds the form, and `changes` is its difference from the
 * baseline, which is all that gets saved. The channels to choose from are read separately, by one
 * of two readers depending on `fromNimbo`, while the powers are a fixed list. After a save the
 * previous page gets the new values through `parentRefresh`, and this page closes.
 */
import { useState } from 'react';
import { loadOf } from '#/components/chart/InterferenceChart';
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
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import type { Radios } from '#/features/devDetail';
import { mayWrite } from '#/model/share/isShared';
import { channelText, radiosKey } from './channelLists';
import { channelsFor, readOffer, readOfferOnSite } from './channelOffer';
import { saveRadio } from './saveRadio';

type Field = keyof Radios;

/**
 * Maps the stored power to a text key. The same three values are listed in `choicesFor`, and a
 * level added there needs an entry here to get a name.
 */
const powers: Record<string, string> = { 100: 'ratio.powerHigh', 75: 'ratio.powerMiddle', 50: 'ratio.powerLow' };
/** Returns a channel or power as the user reads it. */
const valueText = (field: Field, value: string) => {
  // Without the check on the field, channel 100 would be shown as a power. A power that isn't in
  // the table falls through to `channelText`.
  const power = field.startsWith('txpower') && powers[value];
  return power ? I18n.t(power) : channelText(value);
};

/** "In use: 45 % · Good", and the noise below it; what is unknown is left out. */
const channelStateText = (dBm?: number, share = -1) => {
  const t = I18n.t;
  // The default of -1 stands for an unknown share, so a share of 0 is still shown. The noise is
  // compared with undefined for the same reason.
  const useText = share >= 0 && `${labelled(t('NetCheck.utilization'), withUnit(share, '%'))} · ${t(loadOf(share)[1])}`;
  return [useText, dBm !== undefined && labelled(t('devDetail.dizao'), withUnit(dBm, 'dBm'))]
    .filter(Boolean)
    .join('\n');
};

/** Lets the user set the channel and the power of a device's 2.4 GHz and 5 GHz radios. */
export default function RadioChannelSet({ route }: ScreenProps<'RadioChannelSet'>) {
  const { network, item, fromNimbo, parentState, parentRefresh } = route.params;
  const { unableSetType = '', channel24, txpower24, channel5, txpower5, noise, channelUtil } = parentState;
  const before: Radios = { channel24, txpower24, channel5, txpower5 };
  // Only the first render takes `before` as the start; if the route's parameters change later, the
  // user's values stay.
  const [values, setValues] = useState(before);
  /** The setting that the user is choosing. */
  const [openField, setOpenField] = useState<Field>();
  // The page is locked only if `mayWrite` says `false` outright, not if its answer is undefined.
  const isReadOnly = fromNimbo && mayWrite(network) === false;
  // The key contains `fromNimbo` because the two readers ask different sources, and their answers
  // must not be mixed up.
  const query = useRead(['channels', network.lnid, `${fromNimbo}`], () =>
    (fromNimbo ? readOffer : readOfferOnSite)(network),
  );
  const { base, noteTry } = useFormBaseline(values, before);
  // With a baseline channel of '149', choosing '161' gives { channel5: '161' }, and choosing '149'
  // again gives an empty object, which disables the save button.
  const changes: Partial<Radios> = Object.fromEntries(
    Object.entries(values).filter(([field, value]) => value !== base[field as Field]),
  );
  const save = useWrite(
    () => {
      // Comes before the request, so the attempt is noted even if the request fails.
      noteTry();
      return saveRadio({ network, item }, fromNimbo, changes);
    },
    radiosKey(network),
    () => {
      // Takes the values in a fixed order: channel and power at 2.4 GHz, then channel and power at
      // 5 GHz. The previous page gets all four, also those that haven't changed.
      parentRefresh?.(values.channel24, values.txpower24, values.channel5, values.txpower5);
      back(route);
    },
    { name: `radio ${item.serialNumber}` },
  );
  const isChanged = Object.keys(changes).length > 0;
  useHeader({
    title: I18n.t('netInfo.setChannelAndPower'),
    subtitle: transformDeviceInfo(item, fromNimbo).devname,
    onBack: useWayBack(route, isChanged && !save.isBusy),
  });
  const choicesFor = (field: Field): string[] => {
    if (field.startsWith('txpower')) return ['100', '75', '50'];
    // An empty `productClass` falls back to `deviceType`, and if that is missing too, to an empty
    // text.
    const model = item.productClass || `${item.deviceType ?? ''}`;
    return query.data ? channelsFor(query.data, model)[field === 'channel24' ? 'low' : 'high'] : [];
  };
  const titleOf = (field: Field) => I18n.t(field.startsWith('txpower') ? 'netInfo.transmitPower' : 'common.channel');

  /**
   * Shows a radio's channel and power. A press opens the choice, unless the radio connects the device itself to the
   * network. `index`: 0 for 2.4 GHz, 1 for 5 GHz.
   */
  const renderRadio = (name: string, channelField: Field, powerField: Field, index: 0 | 1) => {
    // A radio with neither channel nor power is taken as absent. One of the two is enough to show
    // both rows, and the empty one then shows a dash.
    if (!values[channelField] && !values[powerField]) return null;
    // `unableSetType` is "2.4G" or "5G", `name` "2.4 GHz" or "5 GHz": the first digit tells the band.
    const isLocked = unableSetType.includes(name.slice(0, 1));
    // These figures belong to the present channel.
    const isPresentChannel = values[channelField] === before[channelField];
    // Picking another channel hides the figures at once, and picking the old one brings them back.
    const channelState = isPresentChannel ? channelStateText(noise?.[index], channelUtil?.[index]) : '';
    return (
      <Rows title={name} note={isLocked ? I18n.t('netInfo.radioServesUplink') : undefined}>
        {[channelField, powerField].map((field) => (
          <Row
            key={field}
            title={titleOf(field)}
            note={(field === channelField && channelState) || undefined}
            value={valueText(field, values[field]) || '–'}
            disabled={isLocked}
            onPress={isLocked || isReadOnly ? undefined : () => setOpenField(field)}
          />
        ))}
      </Rows>
    );
  };

  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        isReadOnly ? undefined : (
          <Button type="primary" loading={save.isBusy} disabled={!isChanged} onPress={() => save.run()}>
            {I18n.t('common.save')}
          </Button>
        )
      }
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Reading query={query} failure={I18n.t('netInfo.getRadioListFailed')}>
        {() => (
          <>
            {renderRadio('2.4 GHz', 'channel24', 'txpower24', 0)}
            {renderRadio('5 GHz', 'channel5', 'txpower5', 1)}
            {isReadOnly ? null : <Notice tone="primary" text={I18n.t('optimizeNet.briefLossNote')} />}
          </>
        )}
      </Reading>
      <ListPickerModal
        isOpen={!!openField}
        modalTitle={openField && titleOf(openField)}
        initItem={openField && valueText(openField, values[openField])}
        dataList={openField ? choicesFor(openField).map((value) => valueText(openField, value)) : []}
        onCloseModal={(confirmed, choice) => {
          // The position counts in the list of `choicesFor`, from which the labels were made in
          // the same order. The stored value is the raw one, such as '75', not its label.
          const value = openField && choice && choicesFor(openField)[choice.scrollIndex];
          if (confirmed && value) setValues((currentValues) => ({ ...currentValues, [openField]: value }));
          setOpenField(undefined);
        }}
      />
    </Screen>
  );
}
