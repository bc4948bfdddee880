import { useState } from 'react';
import { Keyboard } from 'react-native';
import { FormInputWrap } from '#/components/form/FormInputWrap';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { I18n } from '#/core/text/I18n';
import type { WorkPost } from './partnerCalls';

type Props = { posts: WorkPost[]; code: string; disabled?: boolean; onChoose: (code: string) => void };

/** A field that opens a list of jobs, from which the user chooses that of a sub-account. */
export function WorkPostField({ posts, code, disabled, onChoose }: Props) {
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const codes = posts.map(({ workPostCode }) => workPostCode);
  return (
    <>
      <FormInputWrap
        headTitle={t('Partner.jobTitle')}
        placeholder={t('common.choose')}
        isTouchClick
        textValue={code}
        touchCliciCallBack={() => {
          Keyboard.dismiss();
          if (codes.length && !disabled) setOpen(true);
        }}
      />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={t('Partner.jobTitle')}
        dataList={codes}
        initItem={code || 'Business'}
        onCloseModal={(_, choice) => {
          setOpen(false);
          if (choice) onChoose(choice.selectChannel);
        }}
      />
    </>
  );
}
