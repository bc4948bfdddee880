import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { nameOf } from '../making/SavedRow';
import { schemeEdition } from '../making/schemeEdition';
import type { SchemeResult } from '../making/schemeRecords';
import { sceneIcon, sceneName } from '../making/schemeScenes';
import { schemeTotals } from '../making/schemeTotals';
import { advantageNames, advantagesOf } from './advantages';
import { money } from './money';
import { QuoteRow } from './QuoteRow';
import { rowsOf, WITHHELD } from './quoteRows';
import { quoteText } from './quoteTexts';
import { countOf, RowPrice } from './RowPrice';
import { signInForPrices } from './signInForPrices';

type Props = {
  quote: SchemeResult;
  /** The customer, who looks on, must not see prices. */
  isHidden?: boolean;
};

/**
 * Shows a quote: its name, its advantages, and its devices with their total. `isHidden`: the price of each device is
 * shown as 0, but the total as it is.
 */
export function QuoteBody({ quote, isHidden }: Props) {
  const { hasPrices } = schemeEdition();
  const rows = rowsOf(quote);
  const { deviceNum, devicePrice } = schemeTotals(rows);
  // The cloud tells prices only to signed-in users. If the total is 0 for lack of them, it isn't shown.
  const isWithheld = rows.some(({ marketPrice }) => Number(marketPrice) === WITHHELD);
  const texts = advantagesOf(quote);
  const advantages = advantageNames().filter(({ value }) => texts[value]);
  return (
    <>
      <Card style={styles.head}>
        <IconTile name={sceneIcon(quote.sceneType)} size={56} />
        <View style={styles.names}>
          <Text role="heading" numberOfLines={2} style={type.title}>
            {nameOf(quote)}
          </Text>
          <Text style={type.note}>
            {[I18n.t('MakeSchemesIntl.netPlanScheme'), sceneName(quote.sceneType)].filter(Boolean).join(' · ')}
          </Text>
        </View>
      </Card>
      {advantages.length ? (
        <Card title={quoteText('advantages')}>
          {advantages.map(({ value, label }) => (
            <View key={value}>
              <Text style={type.label}>{label}</Text>
              <Text style={type.text}>{texts[value]}</Text>
            </View>
          ))}
        </Card>
      ) : null}
      {isHidden ? <Notice tone="primary" text={I18n.t('makeSchemes.pricesHidden')} /> : null}
      <Rows title={quoteText('devices')}>
        {rows.map((row) => (
          <QuoteRow key={row.index} row={row}>
            {hasPrices ? (
              <RowPrice row={row} isHidden={isHidden} onSignIn={() => signInForPrices(quote)} />
            ) : (
              <Text style={type.label}>{countOf(row)}</Text>
            )}
          </QuoteRow>
        ))}
        <Row
          title={<Text style={type.name}>{quoteText('total', { count: deviceNum })}</Text>}
          value={
            hasPrices && (devicePrice || !isWithheld) ? <Text style={type.name}>{money(devicePrice)}</Text> : undefined
          }
        />
      </Rows>
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center' },
  names: { flex: 1, gap: 2 },
});
