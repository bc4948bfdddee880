import { useRoute } from '@react-navigation/native';
import { useHeader } from '#/components/header/useHeader';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { PickList } from './PickList';
import { type Country, getCountries } from './registration';

const readCountries = async () => ({ success: true, countries: await getCountries() });

/** Hands the chosen country to whoever opened it. */
export default function CountryList() {
  const { setCountry } = (useRoute().params ?? {}) as { setCountry?: (country: Country) => void };
  const { data, error, refetch } = useRead(['countries'], readCountries);
  useHeader({ title: I18n.t('RegisterIntl.country') });
  if (!data)
    return <Screen>{error ? <Failure error={error} onRetry={refetch} /> : <Skeleton kind="rows" rows={8} />}</Screen>;
  return (
    <PickList
      tip={I18n.t('RegisterIntl.countryTip')}
      items={data.countries.map((country) => ({ key: country.code, title: country.name, note: country.code, country }))}
      onChoose={({ country }) => {
        setCountry?.(country);
        back();
      }}
    />
  );
}
