import { useRoute } from '@react-navigation/native';
import { useMemo } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getPhoneTimeZone } from '#/platform/phone';
import { type Country, useCountries } from './countries';
import { PickList } from './PickList';
import { countryOfZone } from './timeZones';

/** Hands the chosen country to whoever opened it. */
export default function CountryList() {
  const route = useRoute();
  const { setCountry } = (route.params ?? {}) as { setCountry?: (country: Country) => void };
  const { data, error, refetch } = useCountries();
  const near = useMemo(() => [countryOfZone(getPhoneTimeZone()) ?? ''], []);
  useHeader({ title: I18n.t('RegisterIntl.country') });
  if (!data)
    return <Screen>{error ? <Failure error={error} onRetry={refetch} /> : <Skeleton kind="rows" rows={8} />}</Screen>;
  return (
    <PickList
      tip={I18n.t('RegisterIntl.countryTip')}
      items={data.picks}
      near={near}
      onChoose={({ country }) => {
        setCountry?.(country);
        back(route);
      }}
    />
  );
}
