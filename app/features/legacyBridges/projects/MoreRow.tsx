import { useState } from 'react';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { type Act, ActionListSheet } from '#/components/overlay/ActionListSheet';
import { Row, type RowProps } from '#/components/screen/Row';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

/** Shows a row that opens something, with a button whose menu has further actions. */
export function MoreRow({ title, acts, ...row }: RowProps & { title: string; acts: Act[] }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Row
        {...row}
        title={title}
        arrow={false}
        control={
          <Press reach={10} aria-label={I18n.t('projectV2.moreOf', { name: title })} onPress={() => setOpen(true)}>
            <Iconfont name="hengdian" color={Colors.text2} />
          </Press>
        }
      />
      <ActionListSheet visible={isOpen} onClosed={() => setOpen(false)} actList={acts} />
    </>
  );
}
