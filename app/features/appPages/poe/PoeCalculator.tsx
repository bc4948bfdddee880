import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Stepper } from '#/components/kit/Stepper';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatCard } from '#/components/screen/StatCard';
import { space, type } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import { type Consumer, type Counts, consumers, poeBudget } from './poeBudget';

/** Adds up the power that devices draw, and tells whether a switch can supply it. */
export default function PoeCalculator() {
  useHeader({
    title: I18n.t('poeCalculator.title'),
    right: { label: I18n.t('Poe.intro'), icon: 'wenti', onPress: () => navigate('PoeIntroduction') },
  });
  const [counts, setCounts] = useState<Counts>({});
  const [switchWatts, setSwitchWatts] = useState('');
  const { ports, watts, standard } = poeBudget(counts);
  const spareWatts = Math.round((Number(switchWatts) - watts) * 10) / 10;
  /** Takes up to one decimal. */
  const changeBudget = (text: string) => {
    const number = text.replace(',', '.');
    if (/^\d{0,5}(\.\d?)?$/.test(number)) setSwitchWatts(number);
  };
  return (
    <Screen>
      <View style={styles.figures}>
        <StatCard
          label={I18n.t('poeCalculator.power')}
          value={withUnit(watts, 'W')}
          note={I18n.t('poeCalculator.reserve')}
        />
        <StatCard label={I18n.t('poeCalculator.ports')} value={ports} note={standard || I18n.t('poeCalculator.none')} />
      </View>
      <Rows title={I18n.t('poeCalculator.devices')}>
        {(Object.keys(consumers) as Consumer[]).map((name) => (
          <Row
            key={name}
            title={I18n.t(`poeCalculator.${name}`)}
            note={I18n.t('poeCalculator.each', { watts: consumers[name] })}
            right={
              <Stepper
                min={0}
                max={99}
                value={counts[name] ?? 0}
                onChange={(count) => setCounts({ ...counts, [name]: Number(count) || 0 })}
                accessibilityLabel={I18n.t(`poeCalculator.${name}`)}
              />
            }
          />
        ))}
      </Rows>
      <Card>
        <Field label={I18n.t('poeCalculator.budget')} help={I18n.t('poeCalculator.budgetHelp')}>
          <Input
            value={switchWatts}
            onChangeText={changeBudget}
            keyboardType="decimal-pad"
            unit={<Text style={type.text}>W</Text>}
          />
        </Field>
        {switchWatts && watts ? (
          <Notice
            tone={spareWatts >= 0 ? 'success' : 'danger'}
            text={I18n.t(spareWatts >= 0 ? 'poeCalculator.enough' : 'poeCalculator.short', {
              watts: Math.abs(spareWatts),
            })}
          />
        ) : null}
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
