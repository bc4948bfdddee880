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
  readOffered,
  readRadioState,
  saveRadioState,
  type Widths,
} from './radioWidths';

type Radio = 0 | 1 | 2;
const names = ['netInfo.rf1ChannelWidth', 'netInfo.rf2ChannelWidth', 'netInfo.rf3ChannelWidth'] as const;

const shown = (width: string) => (width === 'auto' ? I18n.t('netInfo.auto') : width && withUnit(width, 'MHz'));

/** The user's choices. `offered`: the widths in the chosen country. */
type Chosen = RadioChange & Partial<Pick<RadioState, 'offered'>>;

const formOf = ({ countryCode, widths }: RadioState) => ({ countryCode, widths });

/** Sets a network's country and its radios' channel widths. */
export default function ChannelWidthSettings({ route }: ScreenProps<'ChannelWidthSettings'>) {
  const { network, fromNimbo } = route.params;
  const isReadOnly = fromNimbo && mayWrite(network) === false;
  const key = ['radio widths', network.lnid, `${fromNimbo}`];
  const query = useRead(key, () => readRadioState(network, fromNimbo));
  const [choice, setChoice] = useState<Chosen>({ widths: {} });
  const [picking, setPicking] = useState<'country' | Radio>();

  const moveTo = useWrite(
    async (countryCode: string) => ({ countryCode, offered: await readOffered(network, fromNimbo, countryCode) }),
    [],
    (moved) => setChoice((current) => ({ ...current, ...moved })),
  );
  const state = query.data && {
    ...query.data,
    ...choice,
    widths: query.data.widths.map((width, radio) => choice.widths[radio as Radio] ?? width) as Widths,
  };
  const form = state && formOf(state);
  const { base, noteTry } = useFormBaseline(form, query.data && formOf(query.data));
  const change: RadioChange = {
    ...(form && base && form.countryCode !== base.countryCode && { countryCode: form.countryCode }),
    widths: form && base ? changedIn(form.widths, base.widths) : {},
  };
  const isChanged = !!change.countryCode || Object.keys(change.widths).length > 0;
  const save = useWrite(
    async (state: RadioState) => {
      if (!state.widths[0]) throw new Error(I18n.t('netInfo.rf1ChannelNull'));
      if (state.offered[1].length && !state.widths[1]) throw new Error(I18n.t('netInfo.rf2ChannelNull'));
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
  const choices = (): { value: string; label: string }[] => {
    if (!state || picking === undefined) return [];
    if (picking === 'country')
      return state.countries.map(({ shortName, name }) => ({ value: shortName, label: placeName(shortName, name) }));
    return state.offered[picking].map((width) => ({ value: width, label: shown(width) }));
  };
  const chosen = state && picking !== undefined && (picking === 'country' ? state.countryCode : state.widths[picking]);

  const choose = (value: string) => {
    if (!state || picking === undefined || value === chosen) return;
    if (picking === 'country') return moveTo.run(value);
    setChoice((current) => ({ ...current, widths: { ...current.widths, [picking]: value } }));
  };

  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        isReadOnly ? undefined : (
          <Button
            type="primary"
            disabled={!isChanged || moveTo.isBusy}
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
                    onPress={isReadOnly ? undefined : () => setPicking('country')}
                  />
                </Rows>
              ) : null}
              <Rows>
                {([0, 1, 2] as const).map((radio) => {
                  const isOffered = state.offered[radio].length > 0;
                  if (radio === 2 && !isOffered) return null;
                  const note = radio === 2 ? 'netInfo.supportOnRadio3' : isOffered ? '' : 'netInfo.noSupport5GBand';
                  return (
                    <Row
                      key={radio}
                      title={I18n.t(names[radio])}
                      note={note && I18n.t(note)}
                      value={shown(state.widths[radio])}
                      disabled={!isOffered}
                      onPress={isOffered && !isReadOnly ? () => setPicking(radio) : undefined}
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
        isOpen={picking !== undefined}
        modalTitle={
          picking === undefined ? '' : I18n.t(picking === 'country' ? 'netInfo.countryRegion' : names[picking])
        }
        initItem={choices().find(({ value }) => value === chosen)?.label}
        dataList={choices().map(({ label }) => label)}
        onCloseModal={(confirmed, answer) => {
          const picked = answer && choices()[answer.scrollIndex]?.value;
          if (confirmed && picked) choose(picked);
          setPicking(undefined);
        }}
      />
    </Screen>
  );
}
