import { FormInputWrap } from '#/components/form/FormInputWrap';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Card } from '#/components/screen/Card';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { placeName } from '#/core/text/placeName';
import { chooseFrom } from '../chooseFrom';
import type { faultsOf } from './applicationForm';
import type { useDistributor } from './useDistributor';

type Props = {
  distributor: ReturnType<typeof useDistributor>;
  faults: Partial<ReturnType<typeof faultsOf>>;
  disabled: boolean;
};

/**
 * The fields in which the applicant chooses a country, one of its distributors (`vad`), and one of the distributor's
 * sales people. Each appears once the one before is chosen.
 */
export function DistributorCard({ distributor, faults, disabled }: Props) {
  const t = I18n.t;
  const { country, vads, vad, sales, sale, isBusy } = distributor;
  const isShut = disabled || isBusy;
  const openVads = () => {
    if (isShut || !country) return;
    // The distributors could not be read when the form opened. Choosing the country again reads them.
    if (!vads.length) return distributor.chooseCountry(country);
    chooseFrom(t('Partner.distributor'), vads, ({ companyName }) => companyName, distributor.chooseVad);
  };
  const openSales = () => {
    if (isShut) return;
    // The same for the sales people.
    if (!sales) return distributor.chooseVad(vad);
    chooseFrom(t('Partner.sale'), sales, ({ userName }) => userName, distributor.chooseSale);
  };
  return (
    <Card title={t('Partner.supplier')} more={isBusy && <ActivityIndicator />}>
      <FormInputWrap
        headTitle={t('RegisterIntl.country')}
        isRequiedTips
        isTouchClick
        placeholder={t('common.choose')}
        textValue={country && `${placeName(country.code, country.name)} (${country.code})`}
        touchCliciCallBack={() => !isShut && navigate('CountryList', { setCountry: distributor.chooseCountry })}
        errorMsg={faults.country}
      />
      {country ? (
        <FormInputWrap
          headTitle={t('Partner.distributor')}
          isRequiedTips
          isTouchClick
          placeholder={t('common.choose')}
          textValue={vad?.companyName}
          touchCliciCallBack={openVads}
          errorMsg={faults.vad}
        />
      ) : null}
      {vad && sales?.length !== 0 ? (
        <FormInputWrap
          headTitle={t('Partner.sale')}
          isRequiedTips
          isTouchClick
          placeholder={t('common.choose')}
          textValue={sale?.userName}
          touchCliciCallBack={openSales}
          errorMsg={faults.sale}
        />
      ) : null}
    </Card>
  );
}
