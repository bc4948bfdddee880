import { useState } from 'react';
import { Keyboard } from 'react-native';
import { FormInputWrap } from '#/components/form/FormInputWrap';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { type Branch, ColumnPicker } from '../regions/ColumnPicker';
import { getCityName, regionTable, regionTree } from '../regions/regionTable';
import { useCompanyHeader, useSaveCompany } from './useSaveCompany';

type Form = { teamName: string; cityCode: string };

/** Returns what the user has changed. An emptied name doesn't count. */
export const changesOf = (old: Form, { teamName, cityCode }: Form): Partial<Form> => ({
  ...(teamName && teamName !== old.teamName && { teamName }),
  ...(cityCode && cityCode !== old.cityCode && { cityCode }),
});

/** A new company needs a name and a city, an existing one a change of either. */
export const maySubmit = (old: Form, current: Form): boolean => {
  const { teamName, cityCode } = changesOf(old, current);
  if (old.teamName && old.cityCode) return !!(teamName || cityCode);
  return !old.teamName && !old.cityCode && !!teamName && !!cityCode;
};

/** The form of the Chinese edition on which the user creates or changes his company, with its name and city. */
export function DomesticForm({ route }: Pick<ScreenProps<'StaffCompanyCreate'>, 'route'>) {
  const t = I18n.t;
  const { before, save, isBusy, fault } = useSaveCompany(route);
  const [teamName, setTeamName] = useState(before.teamName);
  const [city, setCity] = useState<Branch[]>();
  const [isPicking, setPicking] = useState(false);

  const { provinceName, cityName } = getCityName(before.cityCode, regionTable);
  const names = city?.map(({ name }) => name) ?? (provinceName && cityName ? [provinceName, cityName] : []);
  const cityCode = city?.[1]?.code ?? before.cityCode;
  const form = { teamName, cityCode };
  const isReady = maySubmit(before, form);
  useCompanyHeader(route, (!!city || teamName !== before.teamName) && !isBusy);
  return (
    <Screen
      foot={
        isReady ? (
          <Button type="primary" loading={isBusy} onPress={() => save(form, changesOf(before, form))}>
            {t(before.isNew ? 'staffCompany.buildText' : 'staffCompany.sureModify')}
          </Button>
        ) : undefined
      }
    >
      <Card>
        <FormInputWrap
          headTitle={t('staffCompany.companyTitle')}
          placeholder={t('staffCompany.placeholderCompany')}
          value={teamName}
          editable={!isBusy}
          onChangeText={setTeamName}
        />
        <FormInputWrap
          headTitle={t('staffCompany.provinceCities')}
          placeholder={t('staffCompany.placeholderProvince')}
          isTouchClick
          textValue={names.join(' ')}
          touchCliciCallBack={() => {
            if (isBusy) return;
            Keyboard.dismiss();
            if (regionTree.length) setPicking(true);
            else toast.showCenterTips(t('staffCompany.notNetTips'), 2000);
          }}
        />
      </Card>
      {fault ? <Notice tone="danger" text={fault} /> : null}
      <ColumnPicker
        isOpen={isPicking}
        title={t('staffCompany.selectCity')}
        tree={regionTree}
        depth={2}
        chosenNames={names}
        onClose={() => setPicking(false)}
        onConfirm={(path) => {
          setCity(path);
          setPicking(false);
        }}
      />
    </Screen>
  );
}
