import { useState } from 'react';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { type Option, OptionList } from '#/components/overlay/OptionList';
import { tell } from '#/components/overlay/tell';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { useWrite } from '#/core/changes/useWrite';
import { navigate } from '#/core/navigation';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { _onGodRealName } from '#/features/company';
import { callHotline } from '../making/hotline';
import type { SchemeResult } from '../making/schemeRecords';
import { demandLogin, getRealPrice } from '../making/schemeService';
import { rowsOf, WITHHELD } from './quoteRows';
import { offerSignIn } from './signInForPrices';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

const readRealPrice = async ({ schemeId }: SchemeResult) => {
  const reply = await getRealPrice(schemeId);
  if (!reply.success) {
    demandLogin();
    throw new Error(words('getAuthErrorTry'));
  }
  return reply;
};

/** Opens the installer's costs of a quote, and help with its prices. */
export function PriceRows({ quote }: { quote: SchemeResult }) {
  const [isShowTips, showTips] = useState(false);
  const isWithheld = rowsOf(quote).some(({ marketPrice }) => Number(marketPrice) === WITHHELD);
  const costs = useWrite(readRealPrice, [], ({ isChecked, realPriceResult }) => {
    if (isChecked && realPriceResult) {
      navigate('MSResultPrice', { result: { isShowPrice: quote.isShowPrice, ...realPriceResult } });
    } else if (isWithheld) offerSignIn(quote);
    else tell('common.notice', words('realAuthShowPrice'));
  });
  const options: Omit<Option, 'key'>[] = [
    ...(isWithheld
      ? [
          {
            icon: 'account',
            label: words('listPrices'),
            note: words('listPricesNote'),
            onPress: () => offerSignIn(quote),
          },
        ]
      : []),
    ...(settings.serviceHotline
      ? [{ icon: 'phone', label: words('callSales'), note: settings.serviceHotline, onPress: () => void callHotline() }]
      : []),
    { icon: 'check-decagram', label: words('realName'), onPress: _onGodRealName },
  ];
  return (
    <>
      <Rows>
        <Row icon="wallet" title={words('costAndProfit')} onPress={() => costs.run(quote)} />
        <Row icon="help-circle" title={words('priceHelp')} onPress={() => showTips(true)} />
      </Rows>
      <ModalSheet isOpen={isShowTips} position="bottom" label={words('priceHelp')} onClosed={() => showTips(false)}>
        {(close) => (
          <OptionList
            title={words('priceHelp')}
            message={words('priceHelpNote')}
            options={options.map((option) => ({
              ...option,
              key: option.label,
              onPress: () => {
                close();
                option.onPress();
              },
            }))}
            cancel={{ label: I18n.t('common.cancel'), onPress: close }}
          />
        )}
      </ModalSheet>
      <LoadingModal visible={costs.isBusy} />
    </>
  );
}
