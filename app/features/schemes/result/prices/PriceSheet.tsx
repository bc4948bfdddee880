import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { nameOf } from '../../making/SavedRow';
import { schemeTotals } from '../../making/schemeTotals';
import { track } from '../../making/track';
import { schemesKey } from '../../making/useSavedSchemes';
import { money } from '../money';
import { storeQuote } from '../quoteChanges';
import { rowsOf } from '../quoteRows';
import { quoteText } from '../quoteTexts';
import { PriceCard } from './PriceCard';
import { arePricesValid, type PriceEdits, withPrices } from './priceEdits';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

const Sum = ({ label, amount }: { label: string; amount: number }) => (
  <View style={styles.sum}>
    <Text style={styles.label}>{label}</Text>
    <Text style={type.name}>{money(amount)}</Text>
  </View>
);

/** A page where the installer edits a quote's prices, both the customer's and his own costs, and sees his profit. */
export default function PriceSheet({ route }: ScreenProps<'MSResultPrice'>) {
  const { result } = route.params;
  const [edits, setEdits] = useState<PriceEdits>({});
  const [isChecked, setChecked] = useState(false);
  const isChanged = !!Object.keys(edits).length;
  useHeader({
    title: words('costAndProfit'),
    subtitle: nameOf(result),
    onBack: useWayBack(route, isChanged),
  });

  const editedQuote = withPrices(result, edits);
  const { deviceNum, devicePrice, channelPrice, getPrice: profit } = schemeTotals(rowsOf(editedQuote));
  const withCost = true;
  const [earlierSave] = useState({});
  const save = useWrite(
    () => storeQuote(result, editedQuote, withCost, earlierSave),
    schemesKey(),
    (storedQuote) => {
      toast.success(words('solutionSaveOk'));
      navigate('MSResult', { result: storedQuote });
    },
  );
  const onSave = () => {
    setChecked(true);
    if (arePricesValid(rowsOf(result), edits)) save.run();
    // The wrong field may be out of sight.
    else toast.showCenterTips(I18n.t('validate.priceInvalid'));
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onSave}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      <Text role="heading" style={type.title}>
        {words('recomandedList')}
      </Text>
      {rowsOf(result).map((row) => (
        <PriceCard
          key={row.index}
          row={row}
          edit={edits[row.index] ?? {}}
          isChecked={isChecked}
          onChange={(edit) => {
            if (!isChanged) track(eventRecords.evMSEditFirstPrice);
            setEdits({ ...edits, [row.index]: { ...edits[row.index], ...edit } });
          }}
        />
      ))}
      <Card>
        <Sum label={quoteText('cost')} amount={channelPrice} />
        <Sum label={quoteText('total', { count: deviceNum })} amount={devicePrice} />
        <Sum label={words('profit')} amount={profit} />
      </Card>
      <LoadingModal visible={save.isBusy} txt={words('saving')} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  sum: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  label: { ...type.text, flex: 1 },
});
