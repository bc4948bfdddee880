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
import { useSaveCompany } from './useSaveCompany';

type Form = { teamName: string; cityCode: string };

/** A new company needs both, one that is there a change of either. */
export const maySubmit = (old: Form, now: Form): boolean => {
  const isNamed = !!now.teamName && now.teamName !== old.teamName;
  const isPlaced = !!now.cityCode && now.cityCode !== old.cityCode;
  if (old.teamName && old.cityCode) return isNamed || isPlaced;
  return !old.teamName && !old.cityCode && isNamed && isPlaced;
};

/** The company's name and its city. */
export function DomesticForm({ route }: Pick<ScreenProps<'StaffCompanyCreate'>, 'route'>) {
  const t = I18n.t;
  const { before, save, isBusy, fault } = useSaveCompany(route);
  const [teamName, setTeamName] = useState(before.teamName);
  const [city, setCity] = useState<Branch[]>();
  const [isPicking, setPicking] = useState(false);

  const { provinceName, cityName } = getCityName(before.cityCode, regionTable);
  const names = city?.map(({ name }) => name) ?? (provinceName && cityName ? [provinceName, cityName] : []);
  const cityCode = city?.[1]?.code ?? '';
  const isReady = maySubmit(before, { teamName, cityCode });
  const submit = () => {
    // An emptied name is no new one.
    const changes = { ...(teamName && { teamName }), ...(cityCode && { cityCode }) };
    save({ teamName, cityCode }, changes);
  };
  return (
    <Screen
      foot={
        isReady ? (
          <Button type="primary" loading={isBusy} onPress={submit}>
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
        chosen={names}
        onClose={() => setPicking(false)}
        onConfirm={(path) => {
          setCity(path);
          setPicking(false);
        }}
      />
    </Screen>
  );
}
