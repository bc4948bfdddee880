import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Segments } from '#/components/screen/Segments';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { Constant } from '#/core/constants/Constant';
import { changedIn } from '#/core/helpers/changedIn';
import type { ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getPykDeviceHostName } from '../access/bridgeNames';
import { useBridge } from '../access/useBridge';
import { type BandWidth, type Changes, readBandWidth, saveBandWidthConfig } from './bandWidth';
import { nameOfCountry } from './countries';
import { LinkForm } from './LinkForm';

const titleText = () => I18n.t(Constant.isIntlVersion() ? 'netBridgeMng.widthAndCountry' : 'netBridgeMng.bandWidth');

/**
 * Reads the channel width of a wireless bridge's link and the country of all bridges, and lets the user change them.
 */
export default function BridgeBandWidthConfig({ route }: ScreenProps<'BridgeBandWidthConfig'>) {
  const { params } = route;
  const { curDev } = params;
  useHeader({ title: titleText(), subtitle: getPykDeviceHostName(curDev) });
  const runAtBridge = useBridge(params, { staysOnCancel: true });
  const query = useRead(['width of a link', route.key], () => readBandWidth(runAtBridge, curDev.sn));
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.failedBandwidthConfiguration')}>
      {(currentWidth) => (
        <WidthForm
          route={route}
          currentWidth={currentWidth}
          save={(changes) => saveBandWidthConfig(runAtBridge, curDev.sn, changes)}
        />
      )}
    </ReadingScreen>
  );
}

type Props = {
  route: ScreenProps<'BridgeBandWidthConfig'>['route'];
  currentWidth: BandWidth;
  save: (changes: Changes) => Promise<void>;
};

/** Edits the channel width of a link and, in the international edition, the country of all bridges. */
function WidthForm({ route, currentWidth, save }: Props) {
  const t = I18n.t;
  const [before] = useState(currentWidth);
  const { choices, countries, code: currentCountry } = before;
  const [bandWidth, selectBandWidth] = useState(before.bandWidth);
  const [country, setCountry] = useState(before.country);
  const [isCountryChosen, setCountryChosen] = useState(false);
  const [isOpen, setOpen] = useState(false);
  const isIntl = Constant.isIntlVersion();
  const nameOf = (code?: string) => {
    const otherCountry = countries.find(({ shortName }) => shortName === code);
    return otherCountry ? nameOfCountry(otherCountry) : code;
  };
  const form = { bandWidth, country };
  const { base, noteTry } = useFormBaseline(form, {
    bandWidth: before.bandWidth,
    country: currentCountry || before.country,
  });
  // Choosing the current country again writes it, too: some bridges may not have it yet.
  const changes: Changes = { ...changedIn(form, base), ...(isCountryChosen && { country }) };
  // Bridges without a country get the domestic or the proposed one with the next change.
  const changesToWrite: Changes = { ...(!currentCountry && { country }), ...changes };
  const isEdited = !!(changes.bandWidth || changes.country);
  return (
    <LinkForm
      route={route}
      title={titleText()}
      canSave={isEdited || !!(isIntl && changesToWrite.country)}
      isEdited={isEdited}
      risk={t(changesToWrite.country ? 'netBridgeMng.linkDisconnection1' : 'netBridgeMng.linkDisconnection')}
      save={() => {
        noteTry();
        return save(changesToWrite);
      }}
      doneText={t('netBridgeMng.savedConfigurationSuccessfully')}
    >
      <Card>
        <Field label={t('netBridgeMng.bandWidth')} help={t('netBridgeMng.wideChannelTip')}>
          <Segments
            value={bandWidth}
            onChange={selectBandWidth}
            options={choices.map((value) => ({ value, label: withUnit(value, 'MHz') }))}
          />
        </Field>
      </Card>
      {isIntl && countries.length ? (
        <Rows note={t('netBridgeMng.countryForAll')}>
          <Row
            title={t('netBridgeMng.country')}
            value={nameOf(country) || t('common.choose')}
            onPress={() => setOpen(true)}
          />
        </Rows>
      ) : null}
      {isIntl && !countries.length ? <Notice text={t('createNet2.getCountryFail')} /> : null}
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={t('netBridgeMng.country')}
        initItem={nameOf(country)}
        dataList={countries.map(nameOfCountry)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          if (!isConfirmed || !choice) return;
          setCountry(countries[choice.scrollIndex]?.shortName);
          setCountryChosen(true);
        }}
      />
    </LinkForm>
  );
}
