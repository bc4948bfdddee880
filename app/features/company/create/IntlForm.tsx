import { useState } from 'react';
import { FormInputWrap } from '#/components/form/FormInputWrap';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { changedIn } from '#/core/helpers/changedIn';
import { validateCompNameIntl, validateCompPhoneIntl } from '#/core/helpers/validate';
import { navigate, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useCountryTitle } from '#/features/account';
import { useCompanyHeader, useSaveCompany } from './useSaveCompany';

/** Countries write phone numbers with different spaces and signs. Removes them if the rule refuses them. */
const phoneOf = (typedPhone: string) =>
  validateCompPhoneIntl(typedPhone).successPhone ? typedPhone : typedPhone.replace(/[\s().-]/g, '');

/**
 * The form, outside of China, on which the user creates or changes his company, with its name, country and phone
 * number.
 */
export function IntlForm({ route }: Pick<ScreenProps<'StaffCompanyCreate'>, 'route'>) {
  const t = I18n.t;
  const { before, save, isBusy, fault } = useSaveCompany(route);
  const [teamName, setTeamName] = useState(before.teamName);
  const [companyPhone, setCompanyPhone] = useState(before.companyPhone);
  /** The name of the country: outside of China, the cloud stores it in this field. */
  const [firstCityCode] = useState(before.cityCode || (store.getState().app.nimboAuth?.address ?? ''));
  const [cityCode, setCityCode] = useState(firstCityCode);
  const country = useCountryTitle(cityCode);
  const [isChecked, setChecked] = useState(false);

  const isOldPhone = companyPhone === before.companyPhone;
  const form = {
    teamName: teamName.trim(),
    cityCode,
    companyPhone: isOldPhone ? companyPhone : phoneOf(companyPhone.trim()),
  };
  const changes = changedIn<Partial<typeof form>>(form, before);
  // Old values may break today's rules. They don't keep the user from changing the others.
  const isUnchanged = (name: keyof typeof form) => !!form[name] && form[name] === before[name];
  const nameError = isUnchanged('teamName') ? '' : validateCompNameIntl(form.teamName).message;
  const phoneError = isUnchanged('companyPhone') ? '' : validateCompPhoneIntl(form.companyPhone).message;
  const countryError = cityCode ? '' : t('RegisterIntl.chooseCountry');
  const isChanged = teamName !== before.teamName || !isOldPhone || cityCode !== firstCityCode;
  useCompanyHeader(route, isChanged && !isBusy);
  const submit = () => {
    setChecked(true);
    if (nameError || phoneError || countryError) return;
    save(form, changes);
  };
  return (
    <Screen
      foot={
        <Button type="primary" disabled={!Object.keys(changes).length} loading={isBusy} onPress={submit}>
          {t(before.isNew ? 'staffCompany.buildText' : 'staffCompany.sureModify')}
        </Button>
      }
    >
      <Card>
        <FormInputWrap
          headTitle={t('staffCompany.companyTitle')}
          isRequiedTips
          placeholder={t('staffCompany.placeholderCompany')}
          value={teamName}
          editable={!isBusy}
          onChangeText={setTeamName}
          errorMsg={isChecked ? nameError : undefined}
        />
        <FormInputWrap
          headTitle={t('RegisterIntl.country')}
          isRequiedTips
          placeholder={t('staffCompany.chooseCountry')}
          isTouchClick
          textValue={country}
          touchCliciCallBack={() => !isBusy && navigate('CountryList', { setCountry: ({ name }) => setCityCode(name) })}
          errorMsg={isChecked ? countryError : undefined}
        />
        <FormInputWrap
          headTitle={t('staffCompany.companyPhone')}
          placeholder={t('register.optional')}
          keyboardType="phone-pad"
          value={companyPhone}
          editable={!isBusy}
          onChangeText={setCompanyPhone}
          errorMsg={isChecked ? phoneError : undefined}
        />
      </Card>
      {fault ? <Notice tone="danger" text={fault} /> : null}
    </Screen>
  );
}
