import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { radius } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { useWhenInFront } from '#/core/inFront';
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import type { FieldPlace } from '../shared/useFieldOrder';
import { type Country, detectCountry, useCountries } from './countries';
import { findMatches } from './pick';

const MAX_PROPOSALS = 5;

type Props = FieldPlace & {
  value?: Country;
  onChange: (country?: Country) => void;
  /** Called if the countries can't be read. */
  onFail: () => void;
  error: string;
};

/**
 * A field in which the user types a country or chooses one of the suggestions below it. At first it holds the country
 * that the phone is in, if that can be found out.
 */
export function CountryField({ value, onChange, onFail, error, onSubmitEditing, ...input }: Props) {
  const t = I18n.t;
  const { data, isError } = useCountries();
  const [typedText, setTypedText] = useState('');
  const isEmpty = useRef(true);
  isEmpty.current = !typedText && !value;

  const choose = (country: Country) => {
    setTypedText('');
    onChange(country);
  };
  const onType = (text: string) => {
    const name = searchTextOf(text.trim());
    const exactMatch = data?.picks.find(({ title }) => searchTextOf(title) === name);
    setTypedText(exactMatch ? '' : text);
    onChange(exactMatch?.country);
  };

  useWhenInFront(isError && !data, onFail);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the countries are there
  useEffect(() => {
    let isMounted = true;
    const propose = (country?: Country) => {
      if (country && isMounted && isEmpty.current) choose(country);
    };
    if (data) void detectCountry(data.picks).then(propose);
    return () => {
      isMounted = false;
    };
  }, [!data]);

  const proposals = findMatches(data?.picks ?? [], typedText).slice(0, MAX_PROPOSALS);
  const name = data?.picks.find(({ key }) => key === value?.code)?.title;
  return (
    <Field label={t('RegisterIntl.country')} error={error}>
      <Input
        value={name ?? typedText}
        onChangeText={onType}
        placeholder={t('RegisterIntl.typeCountry')}
        autoCorrect={false}
        selectTextOnFocus
        clear
        unit={data ? undefined : <ActivityIndicator color={Colors.primary5} />}
        onSubmitEditing={(event) => (proposals[0] ? choose(proposals[0].country) : onSubmitEditing?.(event))}
        {...input}
      />
      {proposals.length ? (
        <View style={styles.proposals}>
          {proposals.map(({ key, title, country }) => (
            <Row key={key} title={`${title} (${key})`} arrow={false} onPress={() => choose(country)} />
          ))}
        </View>
      ) : null}
    </Field>
  );
}

const styles = StyleSheet.create({
  proposals: { borderRadius: radius.input, overflow: 'hidden', backgroundColor: Colors.bg1 },
});
