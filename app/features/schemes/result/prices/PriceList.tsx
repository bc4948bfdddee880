import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { nameOf } from '../../making/SavedRow';
import { schemeTotals } from '../../making/schemeTotals';
import { money } from '../money';
import { QuoteRow } from '../QuoteRow';
import { rowsOf, WITHHELD } from '../quoteRows';
import { quoteText } from '../quoteTexts';
import { RowPrice } from '../RowPrice';

const costOf = (price: number | string) => {
  const cost = Number(price);
  if (cost === WITHHELD) return '';
  return labelled(quoteText('cost'), cost ? money(cost) : quoteText('askSales'));
};

/** Shows the prices of a quote and what its devices cost the installer. They can't be edited here. */
export default function PriceList({ route }: ScreenProps<'MSResultPrice'>) {
  const { result } = route.params;
  useHeader({ title: I18n.t('MakeSchemesIntl.queryPrice1'), subtitle: nameOf(result) });
  const rows = rowsOf(result);
  const { deviceNum, devicePrice } = schemeTotals(rows);
  return (
    <Screen foot={<Button onPress={() => back()}>{I18n.t('MakeSchemesIntl.backToScheme')}</Button>}>
      <Rows title={quoteText('devices')}>
        {rows.map((row) => (
          <QuoteRow key={row.index} row={row}>
            <RowPrice row={row} />
            <Text style={type.note}>{costOf(row.channelPrice)}</Text>
          </QuoteRow>
        ))}
        <Row
          title={<Text style={type.name}>{quoteText('total', { count: deviceNum })}</Text>}
          value={<Text style={type.name}>{money(devicePrice)}</Text>}
        />
      </Rows>
    </Screen>
  );
}
