import { ActionSheet } from '#/components/kit/ActionSheet';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { I18n } from '#/core/text/I18n';
import type { usePartner } from './usePartner';

type ChoiceProps<T> = { title: string; list: T[]; nameOf: (item: T) => string; value?: T; onChoose: (item: T) => void };

/** A row that opens a list to choose from. Hidden if the list is empty. */
function Choice<T>({ title, list, nameOf, value, onChoose }: ChoiceProps<T>) {
  if (!list.length) return null;
  const open = () =>
    ActionSheet.showActionSheetWithOptions(
      { title, options: [...list.map(nameOf), I18n.t('common.cancel')], cancelButtonIndex: list.length },
      (index) => {
        const chosenItem = list[index];
        if (chosenItem) onChoose(chosenItem);
      },
    );
  return <Row title={title} value={value ? nameOf(value) : I18n.t('common.choose')} onPress={open} />;
}

/** A switch and two lists with which a new user names the distributor that he works with and a sales person there. */
export const PartnerRows = ({ partner }: { partner: ReturnType<typeof usePartner> }) => {
  const t = I18n.t;
  return (
    <Rows note={partner.note && t(partner.note)}>
      <SwitchRow
        title={t('Partner.registerSwitch')}
        value={partner.showPartner}
        onChange={partner.toggle}
        loading={partner.loading}
      />
      <Choice
        title={t('Partner.distributor')}
        list={partner.vads}
        nameOf={({ companyName }) => companyName}
        value={partner.vad}
        onChoose={partner.chooseVad}
      />
      <Choice
        title={t('Partner.sale')}
        list={partner.sales}
        nameOf={({ userName }) => userName}
        value={partner.sale}
        onChoose={partner.chooseSale}
      />
    </Rows>
  );
};
