import { useMemo } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { getPhoneTimeZone } from '#/platform/phone';
import { useCountries } from './countries';
import { PickList } from './PickList';
import { countryOfZone } from './timeZones';

/** Lists all countries. A tap passes the country to the screen that opened the list, and returns there. */
export default function CountryList({ route }: ScreenProps<'CountryList'>) {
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
        route.params?.setCountry?.(country);
        back(route);
      }}
    />
  );
}
