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

/** Reads what a quote costs the installer. Throws if that fails. */
const readRealPrice = async ({ schemeId }: SchemeResult) => {
  const reply = await getRealPrice(schemeId);
  if (!reply.success) {
    demandLogin();
    throw new Error(words('getAuthErrorTry'));
  }
  return reply;
};

/**
 * Two rows below a quote: one opens the installer's costs and profit, the other offers help with prices. The costs are
 * only shown to an installer whose name was verified. Others are told so, or offered to sign in.
 */
export function PriceRows({ quote }: { quote: SchemeResult }) {
  const [isHelpOpen, setHelpOpen] = useState(false);
  const isWithheld = rowsOf(quote).some(({ marketPrice }) => Number(marketPrice) === WITHHELD);
  const costs = useWrite(readRealPrice, [], ({ isChecked, realPriceResult }) => {
    if (isChecked && realPriceResult) {
      navigate('MSResultPrice', { result: { isShowPrice: quote.isShowPrice, ...realPriceResult } });
    } else if (isWithheld) offerSignIn(quote);
    else tell('common.notice', words('realAuthShowPrice'));
  });
  const signIn = {
    icon: 'account',
    label: words('listPrices'),
    note: words('listPricesNote'),
    onPress: () => offerSignIn(quote),
  };
  const callSales = {
    icon: 'phone',
    label: words('callSales'),
    note: settings.serviceHotline,
    onPress: () => void callHotline(),
  };
  const helpOptions: Omit<Option, 'key'>[] = [
    ...(isWithheld ? [signIn] : []),
    ...(settings.serviceHotline ? [callSales] : []),
    { icon: 'check-decagram', label: words('realName'), onPress: _onGodRealName },
  ];
  return (
    <>
      <Rows>
        <Row icon="wallet" title={words('costAndProfit')} onPress={() => costs.run(quote)} />
        <Row icon="help-circle" title={words('priceHelp')} onPress={() => setHelpOpen(true)} />
      </Rows>
      <ModalSheet isOpen={isHelpOpen} position="bottom" label={words('priceHelp')} onClosed={() => setHelpOpen(false)}>
        {(close) => (
          <OptionList
            title={words('priceHelp')}
            message={words('priceHelpNote')}
            options={helpOptions.map((option) => ({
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
