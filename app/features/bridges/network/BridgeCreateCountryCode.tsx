import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import { useRead } from '#/core/useRead';
import { useBridge } from '../access/useBridge';
import { type Country, initCountryCode, nameOfCountry } from '../device/countries';
import { MAX_LINK_BREAK_SECONDS, saveCountry } from './countryOfBridges';

/**
 * Asks for the country of new wireless bridges, which decides on which channels they may send. Writes it, and leads on
 * to the name of the project.
 */
export default function BridgeCreateCountryCode({ route }: ScreenProps<'BridgeCreateCountryCode'>) {
  const t = I18n.t;
  const { params } = route;
  useHeader({ title: t('createNet2.countryCode') });
  const runAtBridge = useBridge(params, { staysOnCancel: true });
  const key = ['country of bridges', params.network.lnid];
  const query = useRead(key, () => initCountryCode(runAtBridge));
  const [chosenCountry, setChosenCountry] = useState<Country>();
  const [isOpen, setOpen] = useState(false);
  const countdown = useCountdown(MAX_LINK_BREAK_SECONDS);
  const { list = [], currentCountry, usualCountry } = query.data ?? {};
  const country = chosenCountry ?? currentCountry ?? usualCountry;
  // If the bridges tell no countries, they keep their own.
  const isCountryMissing = Constant.isIntlVersion() && list.length > 0 && !country;

  const save = useWrite(
    async () => {
      if (country && country.shortName !== currentCountry?.shortName) {
        countdown.start();
        await saveCountry(runAtBridge, country.shortName, params.totalNum);
      }
    },
    key,
    () => navigate('BridgeCreateNetwork', params),
  );

  if (save.isBusy && countdown.secondsLeft) {
    return (
      <Screen>
        <RunProgress
          figure={withUnit(countdown.secondsLeft, I18n.t('common.second'))}
          title={t('netBridgeMng.linksComeBack')}
          note={t('createNet2.holdOn')}
          needsPhone
        />
      </Screen>
    );
  }
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button
          type="primary"
          disabled={!query.data && !query.isError}
          loading={save.isBusy}
          onPress={() => (isCountryMissing ? setOpen(true) : save.run())}
        >
          {t('common.next')}
        </Button>
      }
    >
      <Reading query={query}>
        {() =>
          Constant.isIntlVersion() ? (
            <Rows>
              <Row
                title={t('createNet2.countryCode')}
                value={country ? nameOfCountry(country) : t('common.choose')}
                onPress={() => setOpen(true)}
              />
            </Rows>
          ) : null
        }
      </Reading>
      <Text style={type.text}>{t('netBridgeMng.linkConnectionTip')}</Text>
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={t('RegisterIntl.country')}
        initItem={country && nameOfCountry(country)}
        dataList={list.map(nameOfCountry)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          if (isConfirmed && choice) setChosenCountry(list[choice.scrollIndex]);
        }}
      />
    </Screen>
  );
}
